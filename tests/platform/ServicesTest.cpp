#include "engine/data/MapValue.h"
#include "platform/CloudStatic.h"
#include "platform/GameDataStatic.h"
#include "platform/GameShieldManager.h"
#include "platform/WebPayManager.h"
#include "support/GameWorld.h"
#include "support/HttpServer.h"
#include <atomic>
#include <chrono>
#include <gtest/gtest.h>

using std::chrono::milliseconds;

namespace {
using Answer = std::optional<HttpServer::Answer>;

constexpr std::string_view PendingKey = "WebPayPendingOrders";
using Orders = std::vector<CloudStatic::Texts>;

// What the services answer when all is well: the news, the login, the player's place and an order that was paid.
std::string GoodAnswer(const std::string& path) {
    if (path == "/titledata") return R"({"news": "fresh"})";
    if (path == "/login") return R"({"cloudId": "A7"})";
    if (path == "/json") return R"({"status": "success", "city": "Oslo"})";
    return R"({"status": "success", "orders": [{"trade_status": "TRADE_SUCCESS", "money": "6", "get": "0",
        "out_trade_no": ")" +
           path.substr(path.find('=') + 1) + "\"}]}";
}

struct Known {
    std::string news, cloudId;
    bool isShield;
    int gems;
    size_t pending;
    bool operator==(const Known&) const = default;

    static Known Now() {
        Orders orders;
        GameDataStatic::saveFileSettings->Read(PendingKey, orders);
        return {CloudStatic::GetTitleData("news"), *CloudStatic::cloudId, GameShieldManager::IsShield(),
                GameDataStatic::GetPlayerStates(StatesType::gem), orders.size()};
    }
};
const Known Before{"old", "", false, 0, 1}, After{"fresh", "A7", true, 60, 0};

// Answers need real time, so each frame takes some.
bool HappensSoon(GameWorld& game, const std::function<bool()>& condition, float seconds = 60) {
    return game.Until(
        [&] {
            std::this_thread::sleep_for(milliseconds(1));
            return condition();
        },
        seconds);
}
} // namespace

TEST(Services, MayFailWithoutLossForThePlayer) {
    const struct {
        const char* what;
        Answer (*answer)(const std::string& good);
        bool isUseful = false;
    } servers[] = {
        {"answers", [](const std::string& good) { return Answer{{good}}; }, true},
        {"answers slowly",
         [](const std::string& good) {
             std::this_thread::sleep_for(milliseconds(100));
             return Answer{{good}};
         },
         true},
        {"is broken",
         [](const std::string& good) {
             return Answer{{good, "500 Internal Server Error"}};
         }},
        {"is another one", [](const std::string&) { return Answer{{"<html>Log in to this network"}}; }},
        {"breaks off", [](const std::string& good) { return Answer{{good.substr(0, good.size() - 2)}}; }},
        {"means something else",
         [](const std::string&) { return Answer{{R"([{"status": ["success"], "cloudId": {}}, null])"}}; }},
        {"never ends", [](const std::string& good) { return Answer{{good + std::string(2 << 20, ' ')}}; }},
        {"doesn't answer", [](const std::string&) { return Answer{}; }},
    };
    for (const auto& [what, answer, isUseful] : servers) {
        SCOPED_TRACE(what);
        std::atomic<int> asked = 0;
        std::atomic<bool> isRepaired = false;
        HttpServer server([&, answer = answer](const HttpServer::Request& request) {
            asked++;
            std::string good = GoodAnswer(request.path);
            return isRepaired ? Answer{{good}} : answer(good);
        });
        GameWorld game;
        CloudStatic::ReceiveTitleData(R"({"news": "old"})");
        GameDataStatic::AddPlayerStat(StatesType::maplevel, 5);
        GameDataStatic::saveFileSettings->Write(
            PendingKey, Orders{{{"orderId", "299901010000001"}, {"PayProductID", "pay210"}}});
        ASSERT_EQ(Known::Now(), Before);

        CloudStatic::Start(server.address);
        WebPayManager::Start(server.address);
        GameShieldManager::CheckIPLocation(server.address, "Oslo");
        if (isUseful) {
            EXPECT_TRUE(HappensSoon(game, [] { return Known::Now() == After; }));
            continue;
        }
        EXPECT_TRUE(HappensSoon(game, [&] { return asked >= 4; }));
        EXPECT_FALSE(HappensSoon(
            game, [] { return Known::Now() != Before; }, 3));

        // What was paid for comes as soon as the service can tell, and once.
        isRepaired = true;
        EXPECT_TRUE(HappensSoon(game, [] { return Known::Now().gems > 0; }));
        game.Run(25);
        EXPECT_EQ(Known::Now().gems, After.gems);
    }
}
