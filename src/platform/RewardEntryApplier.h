#pragma once
#include "engine/data/Value.h"

ENUM(RewardType, None, Currency, Item, Hero)

// A kind of reward. `id` is the number of the currency, consumable or character.
struct RewardEntry {
    RewardType type = RewardType::None;
    int id = 0;
};

// Gives rewards to the player: RewardEntryApplier::Apply({RewardType::Item, 7}, 3)
class RewardEntryApplier {
public:
    static constexpr int CurrencyIdGold = 1; // the only currency that can be a reward

    static void Apply(const RewardEntry& entry, int amount);
};
