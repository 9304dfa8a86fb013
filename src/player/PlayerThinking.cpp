#include "player/PlayerThinking.h"
#include "engine/input/InputActions.h"
#include "frontend/PauseManager.h"
#include "hud/PlayerUI.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerDying.h"

FIELDS(PlayerThinking)

static constexpr float StickPush = 0.5f;

static InputBlock thinking([] { return *PlayerThinking::IsThinking; });

void PlayerThinking::OnEnable() {
    InputActions::Get("PlayerTab").OnPerformed.Add(this, [](const InputContext&) { ToggleThinkingFromUI(); });
    InputActions::Get("PlayerMove").OnPerformed.Add(this, &PlayerThinking::OnMove);
    InputActions::Get("PlayerMove").OnCanceled.Add(this, &PlayerThinking::OnMove);
}

// One push of the stick turns one page.
void PlayerThinking::OnMove(const InputContext& input) {
    float way = input.direction.x;
    bool isPushed = IsThinking && !PauseManager::IsPaused && std::abs(way) >= StickPush;
    if (!std::exchange(_isScrolling, isPushed) && isPushed) PlayerUI::ScrollThinkingPage(way > 0 ? 1 : -1);
}

void PlayerThinking::OnDisable() { InputActions::RemoveAll(this); }

void PlayerThinking::ToggleThinking(bool to) {
    if (std::exchange(*IsThinking, to) == to) return;
    PlayerUI::OnToggleThinking();
    if (to) OnThinking();
}

void PlayerThinking::ToggleThinkingFromUI() {
    const Player* player = *Player::LocalPlayer;
    if (player && !player->Dying()->IsDead() && !PauseManager::IsPaused) ToggleThinking(!IsThinking);
}
