#include "player/InputBlock.h"
#include <algorithm>
#include <vector>

static std::vector<bool (*)()>& Reasons() {
    static std::vector<bool (*)()> reasons;
    return reasons;
}

InputBlock::InputBlock(bool (*holds)()) { Reasons().push_back(holds); }

bool InputBlock::AnyHolds() {
    return std::any_of(Reasons().begin(), Reasons().end(), [](bool (*holds)()) { return holds(); });
}
