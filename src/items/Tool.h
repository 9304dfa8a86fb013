#pragma once
#include "items/AudioSequence.h"
#include "items/Item.h"

class ClipPlayer;

// A thing that is held before the eyes to be used: guns, rods, blades. The model has its origin where the right hand has
// it and points forward; everything else comes by itself, so this is a whole tool:
//
//     {"base": "Core/Tool", "components": {
//         "Tool": {"_id": 60, "_nameLocalized": "Oar", "_mesh": "Models/Oar"},
//         "ClipPlayer": {"_clips": ["Animations/Oar/Idle", "Animations/Oar/Inspect"]}
//     }}
//
// What does something of its own has a class in place of "Tool". Clips move "Model", the bones of the mesh and the hands:
// "HandRight" and "HandLeft" are children of "Model", with a HandGrip each. A tool for two hands switches the left one on
// and places it. PlayerToolMovement moves the whole.
class Tool : public Item {
    COMPONENT(Tool, Item)
public:
    // ---- How it feels in the hand: what follows from a turn of the view by 100 degrees a second
    float SwayPosForce() const { return _swayPosForce; } // metres that it lags behind
    Vec3 SwayRotForce() const { return _swayRotForce; }  // degrees about each axis
    float MaxSwayPos() const { return _maxSwayPos; }
    float MaxSwayRot() const { return _maxSwayRot; }
    float TiltAmount() const { return _tiltAmount; } // degrees to the side of a step
    float FallForce() const { return _fallForce; }   // metres for each m/s up or down
    Vec3 SprintPos() const { return _sprintPos; }    // how it is held while one sprints, against the usual
    Vec3 SprintRot() const { return _sprintRot; }
    // It may turn ahead of the view, by a share of what that turns, and is turned by shots; never farther than this.
    float LookSpeed() const { return _lookSpeed; }
    Vec2 MaxLookAmount() const { return _maxLookAmount; } // pitch and yaw

    // ---- For tools with sights
    virtual bool IsAiming() const { return false; }
    virtual float AimSwayMulti() const { return 1; } // what remains of all motion while it does

    HeldUses Uses() const override;

    // To have a closer look at it; others see it too. From local: by the holder's input.
    void PlayInspectAnim(bool calledFromLocal);
    void PlayIdleAnim();
    void InspectInput(const InputContext& input) override;
    ObserverCall<> ObserverPlayInspectAnim{this, 2, &Tool::ReceiveInspect};

    void OnPickUp() override;
    void OnDrop() override;

protected:
    void OnCreate() override;
    // Its clips end at "Idle".
    ClipPlayer& Anim() const;

private:
    void ReceiveInspect() { PlayInspectAnim(false); }
    void ToggleColliders(bool enabled);

    float _swayPosForce = 0.02f;
    Vec3 _swayRotForce{4, 6, 4};
    float _maxSwayPos = 0.04f, _maxSwayRot = 10;
    float _tiltAmount = 4;
    float _fallForce = 0.012f;
    Vec3 _sprintPos{-0.02f, -0.07f, -0.04f}, _sprintRot{18, -22, 10};
    float _lookSpeed = 0;
    Vec2 _maxLookAmount{6, 4};

    AudioSequence _inspectAudioSeq{.Steps = {{{"EquipItem"}, 0.1f, 0.5f}, {{"EquipItem"}, 1, 0.5f}}};

    Ref<ClipPlayer> _anim;
};
