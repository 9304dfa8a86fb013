/*
 * Gives a window its visibility and depth through its own canvas, which is added when missing.
 * Closing goes through UIManager, and Changing guards the callbacks that wait for animations.
 */
#include "GameFramework/UI/UIBase.h"
#include "GameFramework/UI/UIManager.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

namespace GameFramework {

FIELDS(UIBase)

Canvas& UIBase::OwnCanvas() const { return *UiTools::AddMissingComponent<Canvas>(object); }

void UIBase::Open(const Datas& datas) {
    SetVisible(true);
    UIChild::Open(datas);
}

void UIBase::SetVisible(bool visible) { OwnCanvas().SetEnabled(visible); }
bool UIBase::IsVisible() const { return OwnCanvas().IsRunning(); }

int UIBase::Depth() const { return OwnCanvas().Order(); }
void UIBase::SetDepth(int depth) { OwnCanvas().SetOrder(depth); }

UIBase::Callback UIBase::Changing(Callback then) {
    // The count goes up when the callback is wrapped. If opening takes number 1 and closing takes
    // 2 before the opening animation ends, the first callback finds 2 instead of 1 and does
    // nothing.
    return [self = Ref(this), change = ++_changes, then = std::move(then)] {
        if (self && self->_changes == change) then();
    };
}

void UIBase::SetCloseBtn(Button& button) { button.OnClicked.Add(this, &UIBase::OnCloseBtnClick); }
void UIBase::OnCloseBtnClick() { UIManager::Close(this); }

void UIBase::SetAlpha(CanvasGroup* group, float alpha) {
    if (!group) group = UiTools::AddMissingComponent<CanvasGroup>(object);
    group->SetAlpha(alpha);
    group->SetInteractable(true);
    group->SetTakesPointer(true);
}

} // namespace GameFramework
