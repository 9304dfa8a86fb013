#include "platform/IAPManager.h"
#include <algorithm>

static constexpr PayItemSO Products[] = {
    {"pay210", "60 gems", CostType::Pay, 6, StatesType::gem, 60},
    {"pay211", "300 gems", CostType::Pay, 30, StatesType::gem, 330},
    {"pay212", "680 gems", CostType::Pay, 68, StatesType::gem, 780},
    {"pay213", "1280 gems", CostType::Pay, 128, StatesType::gem, 1580},
    {"pay214", "3280 gems", CostType::Pay, 328, StatesType::gem, 4280},
    {"pay1", "5000 golds", CostType::VideoAds, 0, StatesType::gold, 5},
    {"pay2", "5 gems", CostType::VideoAds, 0, StatesType::gem, 5},
    {"pay200", "6000 golds", CostType::Gems, 6, StatesType::gold, 6},
    {"pay201", "12000 golds", CostType::Gems, 12, StatesType::gold, 12},
    {"pay202", "30000 golds", CostType::Gems, 30, StatesType::gold, 30},
    {"pay203", "68000 golds", CostType::Gems, 68, StatesType::gold, 68},
};

std::span<const PayItemSO> IAPManager::PayItemSOList() { return Products; }

const PayItemSO* IAPManager::GetPayItemSO(std::string_view productID) {
    auto item = std::ranges::find(Products, productID, &PayItemSO::PayProductID);
    return item == std::end(Products) ? nullptr : &*item;
}
