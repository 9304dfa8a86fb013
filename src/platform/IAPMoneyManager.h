#pragma once
#include "platform/GameDataStatic.h"

struct PayItemSO;

// Gold and gems, which furniture is bought with.
class IAPMoneyManager {
public:
    // Tells the player when there aren't enough, and takes none.
    static bool SubtractGems(int amount);
    // Hands out what was paid for.
    static void UpdateReward(const PayItemSO& item);
};
