#pragma once
#include <cstdint>
#include <string>
#include <string_view>

bool IsUtf8(std::string_view text);
void AppendUtf8(std::string& out, uint32_t codePoint);
// Takes the first character off the text; U+FFFD for a byte that begins none, 0 at the end.
uint32_t TakeUtf8(std::string_view& text);
// What somebody sent or typed, as one line of at most so many characters.
std::string ToLine(std::string_view text, size_t longest);
