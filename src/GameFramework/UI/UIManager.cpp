/*
 * Opens, stacks and closes windows that are copied from templates. OpenImp takes a window from
 * openedUIs or has it made, puts it on top of its layer and then opens it, with an animation if it
 * is new. In CloseImp, the window leaves uiStack first, and the one below reappears once the close
 * has run. An entry of uiStack may be closed or empty, so StackTop checks the entries whenever it
 * is asked.
 */
#include "GameFramework/UI/UIManager.h"
#include "GameFramework/ComponentExtension.h"
#include "GameFramework/DefaultResourceLoader.h"
#include "GameFramework/Log.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Sprite.h"

namespace GameFramework {

FIELDS(UIManager, _pictures)

void UIManager::OnAwake() {
    // ScreenToUI relies on this canvas; one that the object already has is kept.
    if (!Get<Canvas>()) object.Add<Canvas>()->SetReference({1920, 1080}, 0.5f);
}

// Looks for this exact class, not for derived ones. If several names share it, the first in the
// map's order wins.
UIBase* UIManager::Find(const ComponentType& type) {
    if (!Existing()) return nullptr;
    for (const auto& [name, window] : Existing()->openedUIs)
        if (window && &window->GetType() == &type) return window;
    return nullptr;
}

// ---- Opening

UIBase* UIManager::OpenImp(const std::string& uiName, const ComponentType& type, const Datas& datas) {
    Log::D(Format("OpenUI:{0}", uiName));
    auto known = openedUIs.find(uiName);
    bool isNew = known == openedUIs.end() || !known->second;
    UIBase* window = isNew ? InstantiateUI(uiName, type) : known->second.Get();
    // The callers cast the result without a check, so a window of another class under this name
    // must not get through.
    if (!window || !window->GetType().IsA(type)) return nullptr;
    BringToTop(*window);
    // The arguments are copied, as an animation may run this after OpenImp has returned.
    auto open = window->Changing([window, datas] { window->Open(datas); });
    isNew ? window->PlayOpenAnimation(open) : open();
    return window;
}

template<class T> static T* Part(const ComponentType& type, Object& copy) {
    Component* part = copy.Get(type);
    auto* loaded = static_cast<T*>(part ? part : copy.Add(type));
    loaded->Init(); // an inactive object doesn't call Init itself
    return loaded;
}

UIBase* UIManager::InstantiateUI(const std::string& uiName, const ComponentType& type) {
    Template* plan = DefaultResourceLoader::LoadUI(uiName);
    if (!plan) return nullptr;
    auto* window = Part<UIBase>(type, *Instantiate(plan, &object));
    // The layer is known only from the component, so the copy starts under the manager and moves
    // here.
    window->object.SetParent(&LayerParent(window->uiLayer()), false);
    ScreenRect::Of(window->object).Stretch();
    openedUIs[uiName] = window;
    return window;
}

Object& UIManager::LayerParent(UILayer layer) {
    std::string name = EnumName(layer);
    if (Object* parent = object.Find(name)) return *parent;
    Object* parent = Object::Create(name, &object);
    ScreenRect::Of(*parent).Stretch();
    return *parent;
}

void UIManager::BringToTop(UIBase& window) {
    if (window.uiLayer() == UILayer::Normal) {
        if (UIBase* before = StackTop()) before->SetVisible(false);
        // A window that is opened again moves to the end and isn't listed twice.
        std::erase(uiStack, &window);
        uiStack.push_back(&window);
    }
    auto count = static_cast<int>(window.object.Parent()->Children().size());
    window.object.SetSiblingIndex(count);
    // With three children in a layer of value 1, this is 2000 + 300 = 2300. Closed windows count
    // too, as they stay children.
    window.SetDepth(static_cast<int>(window.uiLayer()) * LAYER_DEPTH + count * WINDOW_DEPTH);
}

// ---- Closing

void UIManager::CloseImp(UIBase& window, bool resumeStackTop, UIBase::Callback then) {
    std::erase(uiStack, &window); // during its animation, the window no longer counts as the front one
    auto close = window.Changing([this, &window, resumeStackTop, then = std::move(then)] {
        window.Close();
        // StackTop is asked only now, so a window opened during the animation counts.
        if (UIBase* below = resumeStackTop ? StackTop() : nullptr) below->SetVisible(true);
        if (then) then();
    });
    // A window already closed skips the animation, but `then` still runs, so DestroyUI works on it
    // as well.
    window.IsOpen() ? window.PlayCloseAnimation(close) : close();
}

void UIManager::Close(UIBase* window) {
    if (window) Instance()->CloseImp(*window, true);
}

void UIManager::DestroyUI(UIBase* window, bool resumeStackTop) {
    if (window) Instance()->CloseImp(*window, resumeStackTop, [window] { Destroy(&window->object); });
}

void UIManager::DestroyUIByName(const std::string& uiName, bool resumeStackTop) {
    auto& opened = Instance()->openedUIs;
    if (auto known = opened.find(uiName); known != opened.end()) DestroyUI(known->second, resumeStackTop);
}

void UIManager::CloseWhere(const std::function<bool(const UIBase& window)>& isMeant) {
    if (!Existing()) return;
    // A copy, because closing a window may open another one.
    for (const auto& entry : std::map(Existing()->openedUIs)) {
        UIBase* window = entry.second;
        // Goes past CloseImp: there is no animation, and uiStack keeps its entry, which StackTop
        // skips if it isn't open.
        if (window && isMeant(*window)) window->Changing([window] { window->Close(); })();
    }
}

void UIManager::Close(UILayer layer) {
    CloseWhere([layer](const UIBase& window) { return window.uiLayer() == layer; });
}

void UIManager::CloseAllWithOut(const UIBase* except) {
    CloseWhere([except](const UIBase& window) { return &window != except; });
}

UIBase* UIManager::Front() {
    if (!Existing()) return nullptr;
    if (UIBase* front = Existing()->StackTop()) return front;
    // Lower layers have no stack: the first open window by name is taken, not the last opened.
    for (const auto& [name, window] : Existing()->openedUIs)
        if (window && window->uiLayer() < UILayer::Normal && window->IsOpen()) return window;
    return nullptr;
}

bool UIManager::CloseFront() {
    UIBase* front = Front();
    Close(front);
    return front;
}

UIBase* UIManager::StackTop() const {
    for (size_t i = uiStack.size(); i-- > 0;)
        if (uiStack[i] && uiStack[i]->IsOpen()) return uiStack[i];
    return nullptr;
}

// ---- Parts of windows

UIChild* UIManager::LoadUIChild(const ComponentType& type, Object& parent) {
    Template* plan = DefaultResourceLoader::LoadUI(type.name);
    if (!plan) return nullptr;
    Object& copy = *Instantiate(plan, &parent);
    ComponentExtension::ResetRectTransform(ScreenRect::Of(copy));
    return Part<UIChild>(type, copy);
}

Vec2 UIManager::ScreenToUI(Vec2 pixel) {
    // On a screen of 3840 x 2160 with a scale of 2, the pixel (2920, 1080) gives (1000, 0) / 2 =
    // (500, 0).
    return (pixel - Canvas::ScreenSize() * 0.5f) / Instance()->Get<Canvas>()->ScaleFactor();
}

} // namespace GameFramework
