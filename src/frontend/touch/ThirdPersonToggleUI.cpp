#include "frontend/touch/ThirdPersonToggleUI.h"
#include "engine/ui/Label.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "texts/LocalizationManager.h"

FIELDS(ThirdPersonToggleUI, _label)

void ThirdPersonToggleUI::OnLateFrame() {
    const Player* player = *Player::LocalPlayer;
    if (!player || _isThirdPerson == player->Camera()->ThirdPersonEnabled()) return;
    _isThirdPerson = player->Camera()->ThirdPersonEnabled();
    _label->SetText(LocalizationManager::Text(*_isThirdPerson ? "FirstPerson" : "ThirdPerson"));
}

void ThirdPersonToggleUI::OnUse() {
    Player* player = *Player::LocalPlayer;
    if (player && !player->BlockInputs())
        player->Camera()->ToggleThirdPerson(!player->Camera()->ThirdPersonEnabled());
}
