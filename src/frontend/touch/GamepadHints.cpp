#include "frontend/touch/GamepadHints.h"
#include "boat/Boat.h"
#include "engine/input/RawInput.h"
#include "player/Player.h"
#include "player/PlayerMovement.h"

FIELDS(GamepadHints, _atWheel, _whenCrouching)

void GamepadHints::OnFrame() {
    const Player* player = *Player::LocalPlayer;
    bool isInUse = player && RawInput::Style() == InputStyle::Gamepad;
    for (const Ref<Object>& hint : _atWheel) hint->SetActive(isInUse && Boat::IsDrivingLocally());
    _whenCrouching->SetActive(isInUse && player->IsCrouching() && player->Movement()->Grounded());
}
