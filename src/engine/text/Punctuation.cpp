#include "engine/text/Punctuation.h"
#include <string_view>

static constexpr uint32_t Dash = 0x2014, Ellipsis = 0x2026;
static constexpr std::u32string_view Opening = U"([{$¥£‘“〈《「『【〔〖（［｛￥＄";
static constexpr std::u32string_view Closing = U",.;:!?)]}%°·’”…—‰℃、。〉》」』】〕〗！），．：；？］｝～％";

static bool IsOneOf(uint32_t character, std::u32string_view list) {
    return list.find(character) != std::u32string_view::npos;
}

bool IsSpace(uint32_t character) { return character == ' ' || character == 0x3000; }

bool MayBreak(uint32_t before, uint32_t after) {
    constexpr uint32_t firstWithoutWords = 0x2020; // scripts from here on are nearly all written without spaces
    if (IsSpace(after) || after == '\n') return false;
    if (IsSpace(before)) return true;
    if (before == '-' && after >= 'A') return true;
    if (before < firstWithoutWords && after < firstWithoutWords) return false;
    return !IsOneOf(before, Opening) && !IsOneOf(after, Closing);
}

bool SharesSquare(uint32_t before, uint32_t after) {
    auto leavesRight = [](uint32_t c) { return c != Dash && c != Ellipsis && IsOneOf(c, Closing); };
    if (leavesRight(before)) return leavesRight(after) || IsOneOf(after, Opening);
    return IsOneOf(before, Opening) && IsOneOf(after, Opening);
}
