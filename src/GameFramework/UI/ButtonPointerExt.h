#pragma once
#include <functional>

class Button;
struct PointerEvent;

// What happens as soon as a button is touched or let go.
class ButtonPointerExt {
public:
    using Callback = std::function<void(const PointerEvent&)>;
    static void AddPointerDown(Button& button, Callback callback);
    static void AddPointerUp(Button& button, Callback callback);
};
