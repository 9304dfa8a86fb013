#include "GameFramework/UI/UIManager.h"
#include "GameFramework/DefaultResourceLoader.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

namespace GameFramework {

FIELDS(UIManager)

UIBase* UIManager::Find(const ComponentType& type) {
    if (!Existing()) return nullptr;
    for (const Ref<UIBase>& window : Existing()->openedUIs)
        if (window && &window->GetType() == &type) return window;
    return nullptr;
}

Object& UIManager::LayerOf(const UIBase& window) {
    std::string name = EnumName(static_cast<int>(window.uiLayer()), EnumNames(UILayer()));
    if (Object* layer = object.Find(name)) return *layer;
    Object* layer = Object::Create(name, &object);
    ScreenRect::Of(*layer).Stretch();
    return *layer;
}

UIBase* UIManager::Load(const ComponentType& type) {
    Template* plan = DefaultResourceLoader::LoadUI(type.name);
    if (!plan) return nullptr;
    auto* original = static_cast<UIBase*>(plan->Original()->Get(type));
    if (!original) return nullptr;
    auto* window = static_cast<UIBase*>(Instantiate(plan, &LayerOf(*original))->Get(type));
    ScreenRect::Of(window->object).Stretch();
    std::erase(openedUIs, nullptr);
    openedUIs.push_back(window);
    return window;
}

UIBase* UIManager::Open(const ComponentType& type) {
    UIBase* window = Find(type);
    if (!window) window = Load(type);
    if (!window) return nullptr;
    if (window->uiLayer() == UILayer::Normal) {
        if (UIBase* front = Front(); front && front != window) front->object.SetActive(false);
        std::erase(uiStack, window);
        uiStack.push_back(window);
    }
    auto count = static_cast<int>(window->object.Parent()->Children().size());
    window->object.SetSiblingIndex(count);
    int order = static_cast<int>(window->uiLayer()) * LAYER_DEPTH + count * WINDOW_DEPTH;
    UiTools::AddMissingComponent<Canvas>(window->object)->SetOrder(order);
    window->_isOpen = true;
    window->object.SetActive(true);
    return window;
}

void UIManager::Close(UIBase* window) {
    if (!window) return;
    window->_isOpen = false;
    window->object.SetActive(false);
    if (UIBase* front = Instance()->Front()) front->object.SetActive(true);
}

UIBase* UIManager::Front() {
    std::erase_if(uiStack, [](const auto& window) { return !window || !window->IsOpen(); });
    return uiStack.empty() ? nullptr : &*uiStack.back();
}

bool UIManager::CloseFront() {
    UIBase* front = Existing() ? Existing()->Front() : nullptr;
    Close(front);
    return front;
}

void UIManager::CloseAll() {
    if (!Existing()) return;
    Existing()->uiStack.clear(); // none comes back
    for (const Ref<UIBase>& window : std::vector(Existing()->openedUIs)) Close(window);
}

} // namespace GameFramework
