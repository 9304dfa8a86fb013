#pragma once
#include "engine/data/Value.h"

ENUM(RewardType, None, Currency, Item, Hero)

// What a reward consists of. The id is that of a currency, a consumable or a character.
struct RewardEntry {
    RewardType type = RewardType::None;
    int id = 0;
};

// Puts rewards into the player's data: RewardEntryApplier::Apply({RewardType::Item, 7}, 3)
class RewardEntryApplier {
public:
    static constexpr int CurrencyIdGold = 1; // the only currency that can be a reward

    static void Apply(const RewardEntry& entry, int amount);
};
