#pragma once
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/UI/UIBase.h"
#include <map>

class Sprite;

namespace GameFramework {

// Opens windows: UIManager::Open<GMPanel>(). They lie in layers. In the layer Normal, only the window opened last is
// shown; when it is closed, the one before is shown again. A closed window is kept for the next time; a destroyed one
// isn't.
class UIManager : public MonoSingleton<UIManager> {
    COMPONENT(UIManager, MonoSingleton)
public:
    using Datas = UIBase::Datas;

    // ---- One window. There is one of each class, unless others are opened with templates of other names.
    // None if there is no such template.
    template<class T, class... Data> static T* Open(Data... datas) {
        return OpenWithUIName<T>(std::string(T::TypeInfo.name), std::move(datas)...);
    }
    template<class T, class... Data> static T* OpenWithUIName(const std::string& uiName, Data... datas) {
        return static_cast<T*>(
            Instance()->OpenImp(uiName, T::TypeInfo, Datas{std::any(std::move(datas))...}));
    }
    // Opens the window only if it has been open before.
    template<class T, class... Data> static T* TryOpenUI(Data... datas) {
        return HasUI<T>() ? Open<T>(std::move(datas)...) : nullptr;
    }
    template<class T> static void Toggle() { IsOpen<T>() ? Close<T>() : static_cast<void>(Open<T>()); }
    template<class T> static void Close() { Close(GetUI<T>()); }
    static void Close(UIBase* window);
    // The window below isn't shown in between.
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
    // The window may be open or closed. None if it was never opened.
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

    // ---- The window that the player sees: the one that was opened last in the layer Normal, else one in a lower layer
    static UIBase* Front();   // none if no window is open there
    static bool CloseFront(); // false if there is none

    // ---- Parts of windows
    // None if there is no such template.
    template<class T> static T* LoadUIChild(Object& parent) {
        return static_cast<T*>(LoadUIChild(T::TypeInfo, parent));
    }
    // Converts a pixel to units of the windows' canvas, counted from its middle.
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
    UIBase* StackTop() const; // of the open windows
    Object& LayerParent(UILayer layer);

    std::map<std::string, Ref<UIBase>> openedUIs; // all windows, open or closed, by their templates' names
    // The open windows of the layer Normal, the last opened one at the end.
    std::vector<Ref<UIBase>> uiStack;
    // Large pictures of windows. They are loaded together with the scene, so that no window has to wait when it opens.
    std::vector<Sprite*> _pictures;
};

} // namespace GameFramework
