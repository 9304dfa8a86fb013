#include "frontend/touch/MobileSprintButton.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/touch/MobileLookArea.h"
#include "player/PlayerMovement.h"
#include "texts/LocalizationManager.h"

FIELDS(MobileSprintButton, _background, _label, _normalColor, _highlightColor)

void MobileSprintButton::OnClick(const PointerEvent&) {
    PlayerMovement::SprintEnabled = !PlayerMovement::SprintEnabled;
}

void MobileSprintButton::OnDrag(const PointerEvent& event) {
    static constexpr float LookSensitivity = 0.12f; // degrees for each pixel
    if (!ScreenRect::Of(object).Contains(event.position)) MobileLookArea::Turn(event.delta * LookSensitivity);
}

void MobileSprintButton::OnDragEnd(const PointerEvent&) { MobileLookArea::EndTurn(); }

void MobileSprintButton::OnDisable() { PlayerMovement::SprintEnabled = false; }

// The sprint may also be ended by something else than this button.
void MobileSprintButton::OnFrame() {
    if (PlayerMovement::SprintEnabled == _displayed) return;
    _displayed = !_displayed;
    _background->SetColor(_displayed ? _highlightColor : _normalColor);
    _label->SetText(LocalizationManager::Text(_displayed ? "StopSprint" : "Sprint"));
}
