#include "frontend/touch/MobileLookArea.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"

FIELDS(MobileLookArea, LocalInputOnly, _sensitivity)

void MobileLookArea::Turn(Vec2 degrees) {
    Player* player = *Player::LocalPlayer;
    if (!player) return;
    player->Camera()->SetTouchLookDragging(true);
    player->Camera()->AddTouchLook(degrees);
}

void MobileLookArea::EndTurn() {
    if (Player* player = *Player::LocalPlayer) player->Camera()->SetTouchLookDragging(false);
}

void MobileLookArea::OnDrag(const PointerEvent& event) {
    if (LocalInputOnly)
        _localDelta += event.delta;
    else
        Turn(event.delta * _sensitivity);
}

void MobileLookArea::OnDragEnd(const PointerEvent&) {
    if (!LocalInputOnly) EndTurn();
}

void MobileLookArea::OnDisable() {
    if (!LocalInputOnly) EndTurn();
}
