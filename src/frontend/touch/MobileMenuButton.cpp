#include "frontend/touch/MobileMenuButton.h"
#include "frontend/ButtonManager.h"

FIELDS(MobileMenuButton, _action)

void MobileMenuButton::OnClick(const PointerEvent&) {
    if (_action == MobileMenuAction::Settings && ButtonManager::Instance)
        ButtonManager::Instance->BackOrCloseButton();
}
