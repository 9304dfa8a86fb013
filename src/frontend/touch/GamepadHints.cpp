#include "frontend/touch/GamepadHints.h"
#include "boat/Boat.h"
#include "engine/input/RawInput.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"

FIELDS(GamepadHints, _atWheel, _whenCrouching)

static void Show(Object& hint, bool visible) {
    if (hint.IsSwitchedOn() != visible) hint.SetActive(visible);
}

void GamepadHints::OnFrame() {
    const Player* player = *Player::LocalPlayer;
    bool isInUse = player && RawInput::Style() == InputStyle::Gamepad;
    for (const Ref<Object>& hint : _atWheel) Show(*hint, isInUse && Boat::IsDrivingLocally());
    Show(*_whenCrouching, isInUse && player->IsCrouching() && player->Movement()->Grounded());
}
