#pragma once
#include <cstddef>
#include <string_view>

// A key, named the same in code, data files and scripts: RawInput::IsHeld("escape"). A wrong name doesn't compile. A
// name means a place on the keyboard: "q" is the key left of "w", whatever letter is printed on it.
class Key {
public:
    // In the order in which keyboards number their keys.
    // clang-format off
    static constexpr std::string_view Names[] = {
        "", "", "", "",
        "a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l", "m",
        "n", "o", "p", "q", "r", "s", "t", "u", "v", "w", "x", "y", "z",
        "1", "2", "3", "4", "5", "6", "7", "8", "9", "0",
        "enter", "escape", "backspace", "tab", "space", "minus", "equals", "leftBracket", "rightBracket",
        "backslash", "hash", "semicolon", "quote", "backquote", "comma", "period", "slash", "capsLock",
        "f1", "f2", "f3", "f4", "f5", "f6", "f7", "f8", "f9", "f10", "f11", "f12",
        "printScreen", "scrollLock", "pause", "insert", "home", "pageUp", "delete", "end", "pageDown",
        "rightArrow", "leftArrow", "downArrow", "upArrow", "numLock",
        "numpadDivide", "numpadMultiply", "numpadMinus", "numpadPlus", "numpadEnter",
        "numpad1", "numpad2", "numpad3", "numpad4", "numpad5", "numpad6", "numpad7", "numpad8", "numpad9",
        "numpad0", "numpadPeriod", "angleBracket", "menu",
        "leftCtrl", "leftShift", "leftAlt", "leftMeta", "rightCtrl", "rightShift", "rightAlt", "rightMeta"};
    // clang-format on
    static constexpr size_t Count = std::size(Names);

    constexpr Key() = default;
    constexpr explicit Key(size_t number) : _number(number) {}
    consteval Key(const char* name) : _number(Find(name)._number) {
        if (!_number) throw "there is no key of this name";
    }
    // Returns Key() when no key has that name.
    static constexpr Key Find(std::string_view name) {
        for (size_t i = 0; i < Count; i++)
            if (Names[i] == name) return Key(i);
        return {};
    }

    constexpr size_t Number() const { return _number; }
    constexpr std::string_view Name() const { return Names[_number]; }
    constexpr bool WritesText() const {
        return Between("a", "0") || Between("space", "slash") ||
               (Between("numpadDivide", "angleBracket") && *this != Key("numpadEnter"));
    }
    constexpr explicit operator bool() const { return _number != 0; }
    constexpr bool operator==(const Key&) const = default;

private:
    constexpr bool Between(Key first, Key last) const {
        return _number >= first._number && _number <= last._number;
    }

    size_t _number = 0;
};
