#pragma once
#include "platform/GameDataStatic.h"
#include <span>

ENUM(CostType, Pay, Gems, VideoAds)

// Something that can be had for money, gems or looking at an ad.
struct PayItemSO {
    std::string_view PayProductID;
    CostType costType;
    int PayMoney; // in yuan or gems
    StatesType RewardType;
    int RewardValue;
};

// All that is for sale.
class IAPManager {
public:
    static std::span<const PayItemSO> PayItemSOList();
    static const PayItemSO* GetPayItemSO(std::string_view productID); // none when there is no such thing
};
