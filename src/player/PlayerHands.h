#pragma once
#include "engine/math/Pose.h"
#include "engine/scene/Component.h"
#include "player/Fingers.h"
#include "player/SwimStroke.h"

class Item;
class Player;
class SkinnedMeshRenderer;

// Places a player's two hands on whatever he holds, or before the body when they are empty. Runs on every peer: the owner
// sees the hands themselves, others a figure whose arms reach for them.
//
// They take hold where HandGrips say, or at the sides of what has none.
class PlayerHands : public Component {
    COMPONENT(PlayerHands, Component)
public:
    static constexpr int LateOrder = 15; // what is held has its place

    // ---- For arms, fists and whatever else hangs on them
    Object* HandBone(bool right) const { return SideOf(right).bone; }
    Vec3 FingerBends(bool right) const { return SideOf(right).fingerBends; }
    // 1 while it holds or strikes something, 0 while it hangs and may swing with the steps.
    float HoldAmount(bool right) const { return SideOf(right).holdAmount; }

    // What is held comes from the inventory: the hands bring it along.
    void SpawnItemFromInventory() { _isDrawing = true; }
    // They follow what they throw, the longer the harder (0 to 1).
    void SetThrowTimer(float throwPercent) { _throwTimer = throwPercent * _stayWithItemWhenThrowTime; }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    struct Side {
        float sign = 1; // of x: the right hand's
        Ref<Object> bone, forearm;
        Fingers fingers;
        Vec3 fingerBends;
        Ref<Object> grip; // on what is held
        Pose gripPose;    // against it
        Vec3 gripBends;
        Pose from; // where it was when it last let go or took hold, in the view's space
        Vec3 fromBends;
        float way = 1; // from there to where it belongs
        bool isHolding = false;
        float holdAmount = 0;
    };
    const Side& SideOf(bool right) const { return _sides[right ? 0 : 1]; }

    Object* WhatIsHeld() const;
    void TakeHold(Object* held);
    void GripByShape(const Item& item);
    void MoveRest();
    void Swim();
    Vec3 EmptyHandPos(const Side& side) const;
    void Place(Side& side);
    void PointForearm(Side& side);
    Pose RestPose(const Side& side) const;

    // ---- Template; metres, seconds and degrees, for the right hand
    Ref<Player> _player;
    Ref<SkinnedMeshRenderer> _handModels;
    float _handDrawSpeed = 6, _handDropSpeed = 4;               // ways a second
    float _stayWithItemWhenThrowTime = 0.25f;                   // after the hardest throw
    Vec3 _restPos{0.27f, -0.62f, 0.2f}, _restRot{20, -70, -10}; // against the eyes of who looks ahead
    Vec3 _restBends{0.3f, 0.4f, 0.2f};
    float _followHeadSpeed = 14; // with which resting hands come along, of the way a second
    float _stepSwing = 5;        // of resting hands, against the head's
    SwimStroke _swimStroke{{0.08f, -0.14f, 0.7f}, {0.2f, -0.3f, 0.3f}, 0.35f};
    float _strokeSpeed = 0.5f, _strokeSpeedByVel = 0.15f; // strokes a second
    Vec3 _elbowPos{0.34f, -0.52f, -0.05f};
    float _armLength = 1.1f; // from there

    // ---- State
    Side _sides[2]; // the right one first
    Ref<Object> _held;
    float _yaw = 0; // of resting hands
    float _swimPercent = 0, _stroke = 0;
    float _throwTimer = 0;
    bool _isDrawing = false;
};
