#pragma once
#include <cstdint>
#include <string>
#include <string_view>

bool IsUtf8(std::string_view text);
void AppendUtf8(std::string& out, uint32_t codePoint);
// Removes the first character from the text and returns it: U+FFFD for a byte that begins no character, 0 at the end.
uint32_t TakeUtf8(std::string_view& text);
// Makes one line of at most `longest` characters from a text that somebody sent or typed.
std::string ToLine(std::string_view text, size_t longest);
