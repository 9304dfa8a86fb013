#include "engine/scene/Template.h"
#include "engine/storage/SecretFile.h"
#include "platform/IAPManager.h"
#include "platform/IAPMoneyManager.h"
#include "platform/WebPayManager.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

static int Gems() { return GameDataStatic::GetPlayerStates(StatesType::gem); }

namespace {
// An order as the preferences store it.
struct Order {
    RECORD(Order)
    std::string orderId, PayProductID;
};
} // namespace
FIELDS(Order, orderId, PayProductID)

static const std::string Id = "299901010000001"; // the id of an order that hasn't expired

static size_t Pending() {
    std::vector<Order> orders;
    GameDataStatic::saveFileSettings->Read("WebPayPendingOrders", orders);
    return orders.size();
}

// Only what the payment service reports as fully paid is given, and only once.
TEST(WebPayManager, GivesWhatWasPaidFor) {
    GameWorld game;
    EXPECT_FALSE(WebPayManager::IsAvailable());
    struct {
        const char* state;
        int gems;
        size_t pending;
    } cases[] = {
        {R"("trade_status": "TRADE_SUCCESS", "money": 6, "get": 0)", 60, 0},
        {R"("trade_status": "TRADE_SUCCESS", "money": "6.00", "get": "0")", 60, 0},
        {R"("trade_status": "TRADE_SUCCESS", "money": "6", "get": "1")", 0, 0},
        {R"("trade_status": "TRADE_SUCCESS", "money": "0.01", "get": "0")", 0, 0},
        {R"("trade_status": "TRADE_CLOSED")", 0, 0},
        {R"("trade_status": "WAIT_BUYER_PAY")", 0, 1},
    };
    for (const auto& [state, gems, pending] : cases) {
        GameDataStatic::saveFileSettings->Write("WebPayPendingOrders", std::vector<Order>{{Id, "pay210"}});
        int before = Gems();
        std::string answer = R"({"status": "success", "orders": [{"out_trade_no": ")" + Id + R"(", )" +
                             state + R"(}, {"out_trade_no": "another", "trade_status": "TRADE_SUCCESS"}]})";
        WebPayManager::ReceiveOrders(R"({"status": "fail", "message": "later"})");
        WebPayManager::ReceiveOrders("<html>");
        WebPayManager::ReceiveOrders(answer);
        WebPayManager::ReceiveOrders(answer);
        EXPECT_EQ(Gems() - before, gems) << state;
        EXPECT_EQ(Pending(), pending) << state;
    }
}

TEST(IAPMoneyManager, TakesGemsOnlyWhenThereAreEnough) {
    GameWorld game;
    EXPECT_FALSE(IAPMoneyManager::SubtractGems(5));
    IAPMoneyManager::UpdateReward(*IAPManager::GetPayItemSO("pay2"));
    EXPECT_TRUE(IAPMoneyManager::SubtractGems(5));
    EXPECT_EQ(Gems(), 0);
}
