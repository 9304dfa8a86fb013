#pragma once
#include "engine/input/InputDevice.h"
#include "engine/input/Key.h"
#include <memory>
#include <span>

// A finger that was put down, moved or lifted. Positions are pixels from the lower left corner of the screen.
struct FingerChange {
    enum Phase : uint8_t { Down, Move, Up };

    int32_t finger = 0; // negative for the fingers of DesktopTouch
    Phase phase = Down;
    // True for a mouse that turns the view: a drag begins with the first pixel, while a real finger has to move a
    // little further, since it trembles. An exact finger may leave the screen.
    bool isExact = false;
    Vec2 position, delta;
};

// One queue for all input from keyboard, mouse, touch screen and gamepads. The system fills it; scripts and tests use
// the same functions. The queued input acts in the first phase of the next frame, in its order.
class RawInput {
public:
    // ---- For the game
    static bool IsHeld(Key key);
    // Whether the key was pressed in this frame. While a text field has the keyboard, this is false for keys that
    // write.
    static bool WentDown(Key key);
    // The finger events of this frame, in order. On a desktop, mouse and keys count as fingers too: see DesktopTouch.h.
    static std::span<const FingerChange> FingerChanges();
    // The last position of the mouse or a finger, whichever moved last.
    static Vec2 PointerPosition();
    // Whether the mouse can point at controls: there is a mouse, and DesktopTouch doesn't hold it.
    static bool IsHovering();
    // What the player pressed last: the screen, a key or mouse button, or a gamepad.
    static InputStyle Style();
    // Notches that the mouse wheel turned in this frame; up is positive.
    static Vec2 Wheel();

    // Adds a gamepad that code controls.
    static InputDevice* AddGamepad(std::string name, bool isVirtual = true);
    static void RemoveGamepad(InputDevice* gamepad);
    static const std::vector<std::unique_ptr<InputDevice>>& Devices();

    // ---- Adding to the queue
    static void SetKey(Key key, bool down, bool isRepeat = false);
    static void TypeText(std::string text);
    static void ComposeText(std::string text, int caret);
    static void SetMouseButton(size_t button, bool down); // see MouseControl
    static void MoveMouse(Vec2 position, Vec2 delta);     // a held mouse has only a delta
    static void TurnWheel(Vec2 notches);
    static void PutFinger(int32_t finger, Vec2 position, bool isExact = false);
    static void MoveFinger(int32_t finger, Vec2 position);
    static void LiftFinger(int32_t finger);
    static void SetGamepad(InputDevice* gamepad, const GamepadState& state);
    // Release what is pressed, when another window or a text field gets the keyboard.
    static void ReleaseKeys();
    static void ReleaseAll();

    static void Update(); // called by the frame loop

private:
    struct State;
    static State& Get();
};
