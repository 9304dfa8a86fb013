#pragma once
#include "platform/GameDataStatic.h"

struct PayItemSO;

// Gold buys furniture for the cottage, and gems buy gold.
class IAPMoneyManager {
public:
    // If there are too few, tells the player, takes none and returns false.
    static bool SubtractGems(int amount);
    // Gives the player what was paid for.
    static void UpdateReward(const PayItemSO& item);
};
