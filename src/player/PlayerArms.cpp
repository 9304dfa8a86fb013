#include "player/PlayerArms.h"
#include "engine/animation/IK.h"
#include "engine/math/Math.h"
#include "engine/math/Pose.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "player/OtherPlayer.h"
#include "player/Player.h"
#include "player/PlayerBody.h"
#include "player/PlayerHands.h"
#include "player/PlayerHolding.h"
#include "player/PlayerLegs.h"

FIELDS(PlayerArms, _player, _chest, _shoulderHeight, _ikRight, _ikLeft, _standing, _running, _falling,
       _runningVel, _swing, _swimStroke, _reach, _leastReach, _speed)

void PlayerArms::OnStart() {
    _right.fingers.Find(_ikRight->object);
    _left.fingers.Find(_ikLeft->object);
}

void PlayerArms::OnLateFrame() {
    Vec3 wayIntoReach = WayIntoReach();
    if (Item* held = _player->Holding()->HeldItem()) held->SetBobOffset(wayIntoReach);
    Move(_right, *_ikRight, wayIntoReach);
    Move(_left, *_ikLeft, wayIntoReach);
}

// An item that the owner holds before the eyes can be out of reach for the figure's arms. What is seen of the item then
// moves towards the figure, but never into the chest.
Vec3 PlayerArms::WayIntoReach() const {
    const PlayerHands& hands = *_player->Hands();
    Vec3 ahead = _player->CamObject()->Forward(), way;
    float room = 1;
    for (bool right : {true, false}) {
        float amount = hands.HoldAmount(right);
        if (amount == 0) continue;
        const Object& upperArm = *(right ? _ikRight : _ikLeft)->object.Parent()->Parent();
        Vec3 arm = hands.HandBone(right)->Position() - upperArm.Position();
        room = std::min(room, std::max(Dot(arm, ahead) - _leastReach, 0.0f));
        arm += way;
        way -= arm.Normalized() * (std::max(arm.Length() - _reach, 0.0f) * amount);
    }
    return way + ahead * std::max(-Dot(way, ahead) - room, 0.0f);
}

// For the left hand too, the place is that of a right hand; the caller mirrors it.
Vec3 PlayerArms::FreeHandPos(bool right) const {
    const OtherPlayer& seen = *_player->Other();
    if (seen.IsSwimming()) return _swimStroke.At(_player->Body()->Stroke());
    if (!seen.Grounded()) return _falling;
    Vec3 place = Lerp(_standing, _running, seen.FlatVelocity().Length() / _runningVel);
    return place - Vec3::Forward * (_player->Legs()->FootAhead(right) * _swing);
}

void PlayerArms::Move(Side& side, IK& arm, Vec3 wayIntoReach) {
    side.freePos = Lerp(side.freePos, FreeHandPos(side.isRight), _speed * Time::Delta());
    Vec3 place = side.freePos;
    if (!side.isRight) place.x *= -1;
    Quat space = _player->Other()->IsSwimming() ? _chest->Rotation() : _player->CurPlayerRot();
    Pose free{_chest->ToWorld(Vec3::Up * _shoulderHeight) + space * place, arm.object.Parent()->Rotation()};

    const PlayerHands& hands = *_player->Hands();
    const Object& holding = *hands.HandBone(side.isRight);
    Pose pose =
        Lerp(free, {holding.Position() + wayIntoReach, holding.Rotation()}, hands.HoldAmount(side.isRight));
    arm.Target->SetPosition(pose.position);
    arm.object.SetRotation(pose.rotation);
    side.fingers.Bend(hands.FingerBends(side.isRight));
}
