#include "player/PlayerThinking.h"
#include "core/Pause.h"
#include "engine/input/InputActions.h"
#include "player/InputBlock.h"
#include "player/Player.h"
#include "player/PlayerDying.h"

FIELDS(PlayerThinking)

static InputBlock thinking([] { return *PlayerThinking::IsThinking; });

void PlayerThinking::OnEnable() {
    InputActions::Get("PlayerTab").OnPerformed.Add(this, [](const InputContext&) { ToggleThinkingFromUI(); });
}

void PlayerThinking::OnDisable() { InputActions::RemoveAll(this); }

void PlayerThinking::ToggleThinking(bool to) {
    if (std::exchange(*IsThinking, to) != to && to) OnThinking();
}

void PlayerThinking::ToggleThinkingFromUI() {
    const Player* player = *Player::LocalPlayer;
    if (player && !player->Dying()->IsDead() && !Pause::IsPaused) ToggleThinking(!IsThinking);
}
