#pragma once
#include "engine/data/Record.h"
#include "engine/input/DeviceControl.h"
#include <concepts>

// A key, as the path of a control, and the on-screen buttons that it presses: the first that can be pressed.
struct FingerKey {
    RECORD(FingerKey)
    std::string Key;
    std::vector<std::string> Buttons;
};

// Tells mouse and keys where the game's touch controls are.
class TouchTargets {
public:
    // Whether a finger put down there would turn the view.
    virtual bool IsFreeView(Vec2 point) = 0;
    // Where a finger can press the named control, "LookArea" or a button of DesktopTouch.json; false while it is hidden
    // or covered. A covered look area frees the mouse for whatever covers it, and takes it back afterwards.
    virtual bool Find(std::string_view name, Vec2& point) = 0;

protected:
    ~TouchTargets() = default;
};

// The game is made for touch screens; on a desktop this is the hand. The mouse is a finger. A click into the free view
// holds it, and from then on its movement is a finger dragging over the look area, while its buttons, its wheel and the
// keys of data/Input/DesktopTouch.json are fingers on the matching buttons, until something covers the view. Those of a
// gamepad are too, for screens that listen to no actions.
class DesktopTouch {
public:
    // The owner is a component that is a TouchTargets. The last one set counts, as long as it exists.
    template<std::derived_from<TouchTargets> Owner> static void SetTargets(Owner* owner) {
        SetTargets(owner, owner);
    }
    static bool IsHoldingMouse();
    static void LetGo();
    static const std::vector<FingerKey>& Keys();

private:
    friend class RawInput;
    static void SetTargets(Tracked* owner, TouchTargets* targets);
    static void Update();
    static void Press(DeviceControl control);
    static void Release(DeviceControl control);
    static void MoveMouse(Vec2 position, Vec2 delta);
};
