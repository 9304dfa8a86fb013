#pragma once
#include "engine/ui/Pointer.h"
#include "frontend/touch/MobileInputBridge.h"
#include <functional>
#include <optional>

class Label;
class Picture;

// A button that does something with the character or the thing in its hands. Only those show that make sense now.
class MobileActionButton : public Component, public PressHandler, public DragHandler {
    COMPONENT(MobileActionButton, Component)
public:
    // Each frame, by the bridge.
    static void RefreshFishingButtons();

    std::function<void()> JumpPressedOverride; // instead of the character's jump

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnPress(const PointerEvent&) override;
    void OnRelease(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override { EndTurn(); }

private:
    void Offer(std::string_view use); // none: hides it
    void Show();
    void ShowProgress(std::optional<float> progress);
    void Press(MobileInputButton input);
    Routine Attack();
    void LetGo();
    void EndTurn();

    MobileInputButton _input = MobileInputButton::Primary;
    Color _normalColor, _highlightColor;
    float _lookSensitivity = 0.12f; // degrees for each pixel, where a finger goes on from here to look around
    Ref<Picture> _icon, _progressFill;
    Ref<Label> _description;
    std::string _use; // as in HeldUses

    bool _reelsIn = false;
    bool _isHeld = false;                      // by a finger
    std::optional<MobileInputButton> _pressed; // what it does meanwhile
    Routine _attack;
    bool _isTurning = false;
};
