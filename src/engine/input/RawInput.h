#pragma once
#include "engine/input/InputDevice.h"
#include "engine/input/Key.h"
#include <memory>
#include <span>

// A finger that was put down, moved or lifted. Positions are pixels from the lower left corner of the screen.
struct FingerChange {
    enum Phase : uint8_t { Down, Move, Up };

    int32_t finger = 0; // negative when mouse or keys stand in for it
    Phase phase = Down;
    // Every movement is meant, as a mouse that turns the view makes them: a drag begins with its first pixel, not only
    // when it is clearly no tremble. Such a finger may leave the screen.
    bool isExact = false;
    Vec2 position, delta;
};

// All that happens at keyboard, mouse, touch screen and gamepads, in one queue. The system feeds it, and scripts and
// tests do with the same functions. What is queued acts in the first phase of the next frame, in order.
class RawInput {
public:
    // ---- For the game
    static bool IsHeld(Key key);
    // In this frame. Keys that write text read as up while a text field has the keyboard.
    static bool WentDown(Key key);
    // What fingers did in this frame, in order. On a desktop the mouse is one, and keys press on-screen buttons with
    // others: see DesktopTouch.h.
    static std::span<const FingerChange> FingerChanges();
    // Where the mouse or the latest finger was.
    static Vec2 PointerPosition();
    // The mouse points at something: there is one, and it isn't held.
    static bool IsHovering();
    // Whoever plays has a gamepad in his hands: what was pressed last is on it, not a key, a mouse or the screen.
    static bool UsesGamepad();
    // Notches that the mouse wheel turned in this frame; up is positive.
    static Vec2 Wheel();

    // A gamepad that code moves, until it is removed.
    static InputDevice* AddGamepad(std::string name, bool isVirtual = true);
    static void RemoveGamepad(InputDevice* gamepad);
    static const std::vector<std::unique_ptr<InputDevice>>& Devices();

    // ---- To the queue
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
    // Nothing is pressed any more: another window got the keys, or a text field did.
    static void ReleaseKeys();
    static void ReleaseAll();

    static void Update(); // by the frame

private:
    struct State;
    static State& Get();
};
