#pragma once
#include "engine/input/Key.h"
#include "engine/math/Vector.h"
#include <concepts>
#include <string_view>

class Tracked;

// What a text field hears while it has the keyboard.
class TextReader {
public:
    // To be inserted at the caret: a character, or whole words from an input method.
    virtual void OnText(std::string_view text) = 0;
    // What an input method shows at the caret until it is sure; replaces what it showed before, and is gone when empty.
    // The caret stands after that many characters of it.
    virtual void OnComposition(std::string_view text, int caret) = 0;
    // All that writes nothing: arrows, backspace, enter, and letters together with Control. Held keys repeat.
    virtual void OnKey(Key key, bool shift, bool control) = 0;

protected:
    ~TextReader() = default;
};

// While a text field has the keyboard, no action and no on-screen button gets its keys.
class TextInput {
public:
    // The field is a component that is a TextReader. It takes the keyboard from the one before.
    template<std::derived_from<TextReader> Field> static void Begin(Field* field) { Begin(field, field); }
    static void End(const Tracked* field); // nothing when another one has it
    static bool IsActive();
    // Where the field lies on the screen: candidates of the input method show beside it, a phone's keyboard leaves it
    // free.
    static void SetPlace(Vec2 corner, Vec2 size);

private:
    friend class RawInput;
    static void Begin(Tracked* owner, TextReader* reader);
    static TextReader* Reader();
};
