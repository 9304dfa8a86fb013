#pragma once
#include "items/AudioSequence.h"
#include "items/Item.h"

class ClipPlayer;

// An item that is held in front of the eyes and used: guns, rods, blades. The model's origin is where the right hand
// grips it, and the model points forward; everything else has a default, so this is a whole tool:
//
//     {"base": "Core/Tool", "components": {
//         "Tool": {"_id": 60, "_nameLocalized": "Oar", "_mesh": "Models/Oar"},
//         "ClipPlayer": {"_clips": ["Animations/Oar/Idle", "Animations/Oar/Inspect"]}
//     }}
//
// A tool with behaviour of its own has its class in place of "Tool". Clips move "Model", the bones of the mesh and the
// hands: "HandRight" and "HandLeft" are children of "Model", each with a HandGrip. A tool for two hands switches the
// left hand on and places it. PlayerToolMovement moves the whole tool.
class Tool : public Item {
    COMPONENT(Tool, Item)
public:
    // ---- How the tool moves in the hand. Sway is the effect of turning the view by 100 degrees a second.
    float SwayPosForce() const { return _swayPosForce; } // metres that the tool lags behind
    Vec3 SwayRotForce() const { return _swayRotForce; }  // degrees about each axis
    float MaxSwayPos() const { return _maxSwayPos; }
    float MaxSwayRot() const { return _maxSwayRot; }
    // Degrees that the tool leans when the holder steps sideways.
    float TiltAmount() const { return _tiltAmount; }
    float FallForce() const { return _fallForce; } // metres for each m/s up or down
    Vec3 SprintPos() const { return _sprintPos; }  // while sprinting, relative to the usual place
    Vec3 SprintRot() const { return _sprintRot; }
    // The tool may turn further than the view, by this share, and recoil turns it too; never more than MaxLookAmount.
    float LookSpeed() const { return _lookSpeed; }
    Vec2 MaxLookAmount() const { return _maxLookAmount; } // pitch and yaw

    // ---- For tools with sights
    virtual bool IsAiming() const { return false; }
    virtual float AimSwayMulti() const { return 1; } // share of all motion that remains while aiming

    HeldUses Uses() const override;

    // Shows the tool from all sides; others see it too. `calledFromLocal`: started by the holder's input.
    void PlayInspectAnim(bool calledFromLocal);
    void PlayIdleAnim();
    void InspectInput(const InputContext& input) override;
    ObserverCall<> ObserverPlayInspectAnim{this, 2, &Tool::ReceiveInspect};

    void OnPickUp() override;
    void OnDrop() override;

protected:
    void OnCreate() override;
    // All its clips return to "Idle".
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
