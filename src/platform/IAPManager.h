#pragma once
#include "platform/GameDataStatic.h"
#include <span>

ENUM(CostType, Pay, Gems, VideoAds)

// Gold or gems for sale. Players pay with money or gems, or by watching an ad.
struct PayItemSO {
    std::string_view PayProductID;
    std::string_view PayName; // on the bill
    CostType costType;
    int PayMoney; // in yuan or gems
    StatesType RewardType;
    int RewardValue;
};

// The list of everything for sale.
class IAPManager {
public:
    static std::span<const PayItemSO> PayItemSOList();
    static const PayItemSO* GetPayItemSO(std::string_view productID); // none if the id is unknown
};
