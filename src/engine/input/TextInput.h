#pragma once
#include "engine/input/Key.h"
#include "engine/math/Vector.h"
#include <concepts>
#include <string_view>

class Tracked;

// Receives the typed text while a text field has the keyboard.
class TextReader {
public:
    // Text to insert at the caret: a character, or whole words from an input method.
    virtual void OnText(std::string_view text) = 0;
    // Text that an input method shows at the caret until the player has chosen; it replaces the text of the call
    // before. `caret` is how many of its characters stand before the caret.
    virtual void OnComposition(std::string_view text, int caret) = 0;
    // Keys that write nothing: arrows, backspace, enter, and letters together with Control. A held key repeats.
    virtual void OnKey(Key key, bool shift, bool control) = 0;

protected:
    ~TextReader() = default;
};

// While a text field has the keyboard, no action and no on-screen button gets its keys.
class TextInput {
public:
    // The field is a component that is a TextReader. It takes the keyboard from the field that had it.
    template<std::derived_from<TextReader> Field> static void Begin(Field* field) { Begin(field, field); }
    static void End(const Tracked* field); // does nothing when another field has the keyboard
    static bool IsActive();
    // Tells the system where the field lies on the screen: an input method shows its proposals beside the field, and a
    // phone's keyboard doesn't cover it.
    static void SetPlace(Vec2 corner, Vec2 size);

private:
    friend class RawInput;
    static void Begin(Tracked* owner, TextReader* reader);
    static TextReader* Reader();
};
