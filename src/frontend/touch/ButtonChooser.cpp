#include "frontend/touch/ButtonChooser.h"
#include "engine/input/InputActions.h"
#include "engine/input/RawInput.h"
#include "engine/ui/Control.h"
#include "hud/ItemUI.h"
#include "player/Player.h"

FIELDS(ButtonChooser, _first, _hint)

void ButtonChooser::OnStart() {
    InputActions::Get("ChooseButton").OnPerformed.Add(this, [this](const InputContext&) {
        Choose(!InputActions::GamepadChooses());
    });
    // After the release, because the same button does something else in play.
    InputActions::Get("ScreenBack").OnCanceled.Add(this, [this](const InputContext&) { Choose(false); });
}

void ButtonChooser::OnFrame() {
    bool usesGamepad = RawInput::Style() == InputStyle::Gamepad;
    _hint->SetActive(usesGamepad);
    const Player* player = *Player::LocalPlayer;
    bool isPlaying = player && !player->BlockInputs() && usesGamepad;
    if (InputActions::GamepadChooses() && !isPlaying) Choose(false);
}

void ButtonChooser::Choose(bool on) {
    if (on == InputActions::GamepadChooses()) return;
    InputActions::LetGamepadChoose(on);
    Control::LetAllTakeFocus(on);
    if (!on) return;
    Control* offered = ItemUI::OtherAction();
    Control::Focus(offered ? offered : _first.Get(), true);
}
