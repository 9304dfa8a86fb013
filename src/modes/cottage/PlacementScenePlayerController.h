#pragma once
#include "engine/scene/Component.h"

class CapsuleMover;
class MobileJoystick;
class MobileLookArea;
class PlacementHighlight;
class PlacementSystem;

// The player in the cottage: walks, looks around, and uses the furniture in view.
class PlacementScenePlayerController : public Component {
    COMPONENT(PlacementScenePlayerController, Component)
public:
    // The box or piece of furniture that the player looks at, if it is near enough.
    Ref<PlacementHighlight> Focused() const { return _focused; }

    void Turn(Vec2 degrees); // to the right and up
    void Jump() { _jumps = true; }
    void UseFocused();              // opens the box, or moves the piece
    void RecycleFocusedFurniture(); // puts the piece back into the warehouse

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdateLook();
    void UpdateMovement();
    void Walk(float metres);
    void LetFocusRest();
    void UpdateFocus(bool canInteract);
    void SetFocused(PlacementHighlight* thing);

    Ref<Object> _camera;
    Ref<MobileJoystick> _joystick;
    Ref<MobileLookArea> _lookArea;
    Ref<PlacementSystem> _placementSystem;

    float _moveSpeed = 4, _gravity = -20, _jumpHeight = 1.4f;
    float _lookSensitivity = 0.12f; // degrees per pixel
    float _maximumPitch = 80;
    float _interactionDistance = 6;
    Color _furnitureHighlightColor{0.15f, 1, 0.25f, 1};

    Ref<CapsuleMover> _mover;
    Ref<PlacementHighlight> _focused;
    double _focusRestsUntil = 0;
    float _pitch = 0; // degrees; positive looks down
    float _verticalVelocity = 0;
    double _lastGroundedTime = -10;
    float _sinceStep = 0; // metres
    bool _jumps = false;
};
