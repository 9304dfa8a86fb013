#include "frontend/touch/ThirdPersonToggleUI.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"

FIELDS(ThirdPersonToggleUI)

void ThirdPersonToggleUI::OnClick(const PointerEvent&) {
    Player* player = *Player::LocalPlayer;
    if (player && !player->BlockInputs())
        player->Camera()->ToggleThirdPerson(!player->Camera()->ThirdPersonEnabled());
}
