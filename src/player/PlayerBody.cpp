#include "player/PlayerBody.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/OtherPlayer.h"
#include "player/Player.h"
#include "player/PlayerLegs.h"
#include "player/PlayerToolMovement.h"

FIELDS(PlayerBody, _player, _lowerBody, _head, _eyes, _bendAmount, _bendSpeed, _bodyBobAmount, _bodyBobSpeed,
       _bodyTurnSpeed, _bodyTurnDamping, _headSpeed, _headDamping, _steepestLook, _crouchBend, _crouchShift,
       _crouchWalkShift, _fullCrouchSpeed, _swimBend, _fullSwimSpeed, _strokesASecond, _breathSize)

void PlayerBody::OnCreate() {
    _origBodyPos = _lowerBody->LocalPosition();
    for (size_t i = 0; i < _eyes.size(); i++) _origEyeRots[i] = _eyes[i]->LocalRotation();
}

// ---- What it is on its way to

static float Pace(const OtherPlayer& seen, float fullSpeed) {
    return Clamp01(seen.Velocity().Length() / fullSpeed);
}

// In the air the player only pulls up the legs; the body stays upright.
static float CrouchPercent(const OtherPlayer& seen) { return seen.Grounded() ? seen.CrouchPercent() : 0; }

Quat PlayerBody::Bend() const {
    const OtherPlayer& seen = *_player->Other();
    if (seen.IsSwimming())
        return Quat::Euler(Lerp(_swimBend.x, _swimBend.y, Pace(seen, _fullSwimSpeed)), 0, 0);
    Vec3 velocity = seen.FlatLocalVelocity();
    float crouch = Lerp(_crouchBend.x, _crouchBend.y, Pace(seen, _fullCrouchSpeed)) * CrouchPercent(seen);
    return Quat::Euler(velocity.z * _bendAmount + crouch, 0, -velocity.x * _bendAmount);
}

Vec3 PlayerBody::Shift() const {
    const OtherPlayer& seen = *_player->Other();
    return Lerp(_crouchShift, _crouchWalkShift, Pace(seen, _fullCrouchSpeed)) * CrouchPercent(seen);
}

// ---- On the way

static Quat Follow(Spring6& spring, Spring6::Drive drive, Quat target, bool atOnce) {
    spring.turn = drive;
    spring.targetRotation = target;
    if (atOnce) spring.Rest();
    spring.Advance(Time::Delta());
    return spring.rotation;
}

void PlayerBody::OnLateFrame() {
    const OtherPlayer& seen = *_player->Other();
    float seconds = Time::Delta();
    bool isNew = std::exchange(_isNew, false);
    float share = isNew ? 1 : Clamp01(_bendSpeed * seconds);
    _bendRot = Slerp(_bendRot, Bend(), share);
    _bendPos = Lerp(_bendPos, Shift(), share);
    _bob =
        Lerp(_bob, _player->Legs()->BodyBobDownPercent() * _bodyBobAmount, Clamp01(_bodyBobSpeed * seconds));
    float pace = Lerp(_strokesASecond.x, _strokesASecond.y, Pace(seen, _fullSwimSpeed));
    _stroke = seen.IsSwimming() ? Repeat(_stroke + pace * seconds, 1) : 0;

    float breath = _player->ToolMovement()->CurBreatheAmount() * _breathSize;
    _lowerBody->SetLocalPosition(_origBodyPos + _bendPos + Vec3::Up * (breath - _bob));
    Quat turned = Follow(_swayRot, {_bodyTurnSpeed, _bodyTurnDamping}, _player->CurPlayerRot(), isNew);
    _lowerBody->SetRotation(turned * _bendRot);
    TurnHead(isNew);
}

void PlayerBody::TurnHead(bool atOnce) {
    const Object& view = *_player->CamObject();
    Vec3 angles = view.Euler();
    Quat target =
        Quat::Euler(std::clamp(DeltaAngle(0, angles.x), -_steepestLook, _steepestLook), angles.y, 0);
    _head->SetRotation(Follow(_headRot, {_headSpeed, _headDamping}, target, atOnce));
    for (size_t i = 0; i < _eyes.size(); i++) _eyes[i]->SetRotation(view.Rotation() * _origEyeRots[i]);
}
