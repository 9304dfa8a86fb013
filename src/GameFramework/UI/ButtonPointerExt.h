#pragma once
#include <functional>

class Button;
struct PointerEvent;

// Calls functions when a button is pressed and when it is released.
class ButtonPointerExt {
public:
    using Callback = std::function<void(const PointerEvent&)>;
    static void AddPointerDown(Button& button, Callback callback);
    static void AddPointerUp(Button& button, Callback callback);
};
