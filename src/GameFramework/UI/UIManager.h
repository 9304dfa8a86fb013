#pragma once
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/UI/UIBase.h"
#include <map>

namespace GameFramework {

// Opens windows in layers that lie one above the other: UIManager::Open<GMPanel>(). Of the normal ones only the latest is
// seen; the one below comes back when that is closed. A closed window waits for the next time, a destroyed one doesn't.
class UIManager : public MonoSingleton<UIManager> {
    COMPONENT(UIManager, MonoSingleton)
public:
    using Datas = UIBase::Datas;

    // ---- One window. There is one of each class, unless others are opened with templates of other names.
    // None when there is no such template.
    template<class T, class... Data> static T* Open(Data... datas) {
        return OpenWithUIName<T>(std::string(T::TypeInfo.name), std::move(datas)...);
    }
    template<class T, class... Data> static T* OpenWithUIName(const std::string& uiName, Data... datas) {
        return static_cast<T*>(
            Instance()->OpenImp(uiName, T::TypeInfo, Datas{std::any(std::move(datas))...}));
    }
    // Only if it has been open before.
    template<class T, class... Data> static T* TryOpenUI(Data... datas) {
        return HasUI<T>() ? Open<T>(std::move(datas)...) : nullptr;
    }
    template<class T> static void Toggle() { IsOpen<T>() ? Close<T>() : static_cast<void>(Open<T>()); }
    template<class T> static void Close() { Close(GetUI<T>()); }
    static void Close(UIBase* window);
    // Without showing in between what lies below.
    template<class Closed, class Opened, class... Data> static void CloseAndOpenInstead(Data... datas) {
        auto open = [datas...] { Open<Opened>(datas...); };
        HasUI<Closed>() ? Instance()->CloseImp(*GetUI<Closed>(), false, open) : open();
    }
    template<class T> static void DestroyUI() { DestroyUI(GetUI<T>()); }
    static void DestroyUI(UIBase* window, bool resumeStackTop = true);
    static void DestroyUIByName(const std::string& uiName, bool resumeStackTop = true);

    template<class T> static bool IsOpen() {
        T* window = GetUI<T>();
        return window && window->IsOpen();
    }
    // Open or closed; none when it was never opened.
    template<class T> static T* GetUI() { return static_cast<T*>(Find(T::TypeInfo)); }
    template<class T> static bool HasUI() { return GetUI<T>(); }

    // ---- Several, at once: none is animated, and none comes back from below
    static void Close(UILayer layer);
    static void CloseAll() { CloseAllWithOut(nullptr); }
    static void CloseAllWithOut(const UIBase* except);
    template<class T> static void CloseAllWithOut() {
        CloseWhere([](const UIBase& window) { return !IsExactly<T>(window); });
    }
    template<class T> static void CloseAllLayerWithOut(UILayer layer) {
        CloseWhere(
            [layer](const UIBase& window) { return window.uiLayer() == layer && !IsExactly<T>(window); });
    }
    static bool CloseFront(); // of the normal ones; false when there is none

    // ---- Parts of windows
    // None when there is no such template.
    template<class T> static T* LoadUIChild(Object& parent) {
        return static_cast<T*>(LoadUIChild(T::TypeInfo, parent));
    }
    // From a pixel to units of the canvas around all windows, counted from its middle.
    static Vec2 ScreenToUI(Vec2 pixel);

protected:
    void OnAwake() override;

private:
    static constexpr int LAYER_DEPTH = 2000, WINDOW_DEPTH = 100;

    template<class T> static bool IsExactly(const UIBase& window) {
        return &window.GetType() == &T::TypeInfo;
    }
    static UIBase* Find(const ComponentType& type);
    static void CloseWhere(const std::function<bool(const UIBase& window)>& isMeant);
    static UIChild* LoadUIChild(const ComponentType& type, Object& parent);

    UIBase* OpenImp(const std::string& uiName, const ComponentType& type, const Datas& datas);
    UIBase* InstantiateUI(const std::string& uiName, const ComponentType& type);
    void BringToTop(UIBase& window);
    void CloseImp(UIBase& window, bool resumeStackTop, UIBase::Callback then = {});
    void LeaveStack(const UIBase& window, bool resumeStackTop);
    UIBase* StackTop() const; // of those that are open
    Object& LayerParent(UILayer layer);

    std::map<std::string, Ref<UIBase>>
        openedUIs;                    // all there are, open or closed, by the names of their templates
    std::vector<Ref<UIBase>> uiStack; // the normal ones, the latest last
};

} // namespace GameFramework
