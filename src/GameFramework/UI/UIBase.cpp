#include "GameFramework/UI/UIBase.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/ui/Control.h"

namespace GameFramework {

FIELDS(UIBase)

void UIBase::SetCloseBtn(Button& button) {
    button.OnClicked.Add(this, [this] { UIManager::Close(this); });
}

} // namespace GameFramework
