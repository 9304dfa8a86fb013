#include "platform/IAPManager.h"
#include <algorithm>

static constexpr PayItemSO Products[] = {
    {"pay1", CostType::VideoAds, 0, StatesType::gold, 5},
    {"pay200", CostType::Gems, 6, StatesType::gold, 6},
    {"pay201", CostType::Gems, 12, StatesType::gold, 12},
    {"pay202", CostType::Gems, 30, StatesType::gold, 30},
    {"pay203", CostType::Gems, 68, StatesType::gold, 68},
    {"pay2", CostType::VideoAds, 0, StatesType::gem, 5},
    {"pay210", CostType::Pay, 6, StatesType::gem, 60},
    {"pay211", CostType::Pay, 30, StatesType::gem, 330},
    {"pay212", CostType::Pay, 68, StatesType::gem, 780},
    {"pay213", CostType::Pay, 128, StatesType::gem, 1580},
    {"pay214", CostType::Pay, 328, StatesType::gem, 4280},
};

std::span<const PayItemSO> IAPManager::PayItemSOList() { return Products; }

const PayItemSO* IAPManager::GetPayItemSO(std::string_view productID) {
    auto item = std::ranges::find(Products, productID, &PayItemSO::PayProductID);
    return item == std::end(Products) ? nullptr : &*item;
}
