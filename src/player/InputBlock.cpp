#include "player/InputBlock.h"
#include "GameFramework/UI/UIManager.h"
#include <algorithm>
#include <vector>

static std::vector<bool (*)()>& Reasons() {
    static std::vector<bool (*)()> reasons;
    return reasons;
}

static InputBlock aWindowIsOpen([] { return GameFramework::UIManager::Front() != nullptr; });

InputBlock::InputBlock(bool (*holds)()) { Reasons().push_back(holds); }

bool InputBlock::AnyHolds() {
    return std::any_of(Reasons().begin(), Reasons().end(), [](bool (*holds)()) { return holds(); });
}
