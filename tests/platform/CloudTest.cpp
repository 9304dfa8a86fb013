#include "platform/ChannelSDKManager.h"
#include "platform/CloudStatic.h"
#include "platform/IAPManager.h"
#include "platform/IAPMoneyManager.h"
#include "support/GameWorld.h"
#include "support/HttpServer.h"
#include <gmock/gmock.h>
#include <mutex>

using testing::HasSubstr;

namespace {
// A server that stores what players post, and refuses requests without a key.
struct Publisher {
    std::optional<HttpServer::Answer> Answer(const HttpServer::Request& request) {
        std::lock_guard lock(mutex);
        if (request.path == "/titledata") return HttpServer::Answer{R"({"version_hykb": "1|2|3"})"};
        if (request.head.find("Authorization: Bearer ") == std::string::npos)
            return HttpServer::Answer{"", "401 Unauthorized"};
        if (request.path == "/login") return HttpServer::Answer{R"({"cloudId": "A7"})"};
        if (!request.head.starts_with("POST")) return HttpServer::Answer{kept[request.path]};
        kept[request.path] = request.content;
        return HttpServer::Answer{};
    }
    std::string Kept(const std::string& path) {
        std::lock_guard lock(mutex);
        return kept[path];
    }

    std::mutex mutex;
    std::map<std::string, std::string> kept;
};
} // namespace

TEST(CloudStatic, TellsAndKeepsThingsOnceThePlayerIsLoggedIn) {
    Publisher publisher;
    HttpServer server([&](const auto& request) { return publisher.Answer(request); });
    GameWorld game;
    std::optional<bool> isStored;
    CloudStatic::SetUserData({}, [&](bool to) { isStored = to; });
    EXPECT_EQ(isStored, false);

    CloudStatic::Start(server.address);
    ASSERT_TRUE(game.Until([] { return !CloudStatic::cloudId->empty(); }, 500));
    EXPECT_TRUE(game.Until([] { return CloudStatic::GetTitleData("version_hykb") == "1|2|3"; }, 500));

    ChannelSDKManager::uName = "\"Ann\"";
    IAPMoneyManager::UpdateReward(*IAPManager::GetPayItemSO("pay2"));
    EXPECT_TRUE(game.Until([&] { return !publisher.Kept("/event").empty(); }, 500));
    EXPECT_THAT(publisher.Kept("/event"), HasSubstr(R"("UpdateReward":"rewardType: gems rewardamount:5")"));
    EXPECT_THAT(publisher.Kept("/event"), HasSubstr(R"("username":"\"Ann\"")"));

    CloudStatic::SendEvent("Cheat", "version", "99"); // would hide the true version

    std::optional<CloudStatic::Texts> data;
    CloudStatic::SetUserData({{"boat", "blue"}},
                             [&](bool) { CloudStatic::GetUserData([&](const auto& to) { data = to; }); });
    std::optional<std::string> file;
    CloudStatic::UploadFile("log", "a\nb",
                            [&](bool) { CloudStatic::LoadFiles("log", [&](const auto& to) { file = to; }); });
    EXPECT_TRUE(game.Until([&] { return data && file; }, 500));
    EXPECT_EQ(data, (CloudStatic::Texts{{"boat", "blue"}}));
    EXPECT_EQ(file, "a\nb");
    EXPECT_THAT(publisher.Kept("/event"), HasSubstr("UpdateReward"));
}
