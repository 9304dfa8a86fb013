#include "frontend/touch/MobileSprintButton.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/touch/MobileInputBridge.h"
#include "texts/LocalizationManager.h"

FIELDS(MobileSprintButton, _background, _label, _normalColor, _highlightColor)

static bool IsSprinting() {
    return MobileInputBridge::Instance && MobileInputBridge::Instance->SprintEnabled;
}

void MobileSprintButton::OnClick(const PointerEvent&) {
    if (MobileInputBridge::Instance) MobileInputBridge::Instance->ToggleSprint();
}

void MobileSprintButton::OnDisable() {
    if (MobileInputBridge::Instance) MobileInputBridge::Instance->CancelSprint();
}

// Others may end the sprint too.
void MobileSprintButton::OnFrame() {
    if (IsSprinting() == _displayed) return;
    _displayed = !_displayed;
    _background->SetColor(_displayed ? _highlightColor : _normalColor);
    _label->SetText(LocalizationManager::Text(_displayed ? "StopSprint" : "Sprint"));
}
