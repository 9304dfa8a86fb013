#pragma once
#include <cstdint>

bool IsSpace(uint32_t character);
// Whether a line may end between two characters: not inside of words and numbers, not after an opening bracket, not
// before a closing one or a full stop. Chinese is written without spaces and may break nearly everywhere.
bool MayBreak(uint32_t before, uint32_t after);
// Chinese punctuation marks fill half of their square. Two of them side by side can share one square: ），or：“
bool SharesSquare(uint32_t before, uint32_t after);
