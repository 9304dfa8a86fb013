#include "frontend/touch/MobileMenuButton.h"
#include "frontend/PauseManager.h"

FIELDS(MobileMenuButton, _action)

void MobileMenuButton::OnClick(const PointerEvent&) {
    if (_action == MobileMenuAction::Settings) PauseManager::OpenOptionsFromUI();
}
