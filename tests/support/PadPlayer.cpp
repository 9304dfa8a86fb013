#include "support/PadPlayer.h"
#include "combat/Weapon.h"
#include "engine/input/RawInput.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerCamera.h"
#include "player/PlayerHolding.h"
#include "player/PlayerMovement.h"

static constexpr float ClickSeconds = 0.17f, PressSeconds = 0.13f, StrokeSeconds = 0.4f;

PadPlayer::PadPlayer() : _gamepad(RawInput::AddGamepad("Test player", false)) {}
PadPlayer::~PadPlayer() { RawInput::RemoveGamepad(_gamepad); }

Player& PadPlayer::Self() { return **Player::LocalPlayer; }

bool PadPlayer::IsLoading() {
    const Item* held = Self().Holding()->HeldItem();
    const Weapon* gun = held ? held->Get<Weapon>() : nullptr;
    return gun && gun->Ammo() == 0;
}

void PadPlayer::LookAt(Vec3 place, Vec2 error) const {
    Vec3 wanted = Quat::Look(place - Self().Eyes().position).ToEuler(),
         now = Self().Eyes().rotation.ToEuler();
    auto time = static_cast<float>(Time::Now());
    wanted += Vec3{std::sin(time * 2.3f) * error.y, std::sin(time * 1.7f) * error.x, 0};
    Self().Camera()->AddTouchLook({DeltaAngle(now.y, wanted.y), -DeltaAngle(now.x, wanted.x)});
}

void PadPlayer::Play(Vec3 way, bool shoots) const {
    GamepadState hands;
    if (shoots && !IsLoading() && std::fmod(Time::Now(), ClickSeconds) < PressSeconds) hands.rightTrigger = 1;
    // Strokes to stay above water.
    const PlayerMovement& legs = *Self().Get<PlayerMovement>();
    hands.Set(GamepadButton::South,
              legs.IsSwimming() && std::fmod(Time::Now(), StrokeSeconds) < StrokeSeconds / 2);
    Vec3 step = Self().CurPlayerRot().Inverse() * way;
    hands.leftStick = {step.x, step.z};
    PlayerMovement::SprintEnabled = true;
    RawInput::SetGamepad(_gamepad, hands);
}
