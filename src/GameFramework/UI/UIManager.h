#pragma once
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/UI/UIBase.h"

namespace GameFramework {

// Opens windows, each class once, in layers that lie one above the other: UIManager::Open<GMPanel>(). Of the normal ones
// only the latest is seen; the one before comes back when that is closed. A closed one waits for the next time.
class UIManager : public MonoSingleton<UIManager> {
    COMPONENT(UIManager, MonoSingleton)
public:
    template<class T> static T* Open() { return static_cast<T*>(Instance()->Open(T::TypeInfo)); }
    template<class T> static void Close() { Close(GetUI<T>()); }
    template<class T> static void Toggle() { IsOpen<T>() ? Close<T>() : static_cast<void>(Open<T>()); }
    template<class T> static bool IsOpen() {
        T* window = GetUI<T>();
        return window && window->IsOpen();
    }
    // Open or closed; none when it was never opened.
    template<class T> static T* GetUI() { return static_cast<T*>(Find(T::TypeInfo)); }

    static void Close(UIBase* window);
    static bool CloseFront(); // of the normal ones; false when there is none
    static void CloseAll();

private:
    static constexpr int LAYER_DEPTH = 2000, WINDOW_DEPTH = 100;

    static UIBase* Find(const ComponentType& type);
    UIBase* Open(const ComponentType& type);
    UIBase* Load(const ComponentType& type);
    Object& LayerOf(const UIBase& window);
    UIBase* Front(); // of the normal ones

    std::vector<Ref<UIBase>> openedUIs, uiStack; // all there are; the normal ones that are open
};

} // namespace GameFramework
