#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "world/WaterManager.h"
#include <gtest/gtest.h>
#include <map>

namespace {
// Notes how the sea lies at each tick of its game.
struct Gauge : Tracked {
    Gauge() {
        Network::OnAfterTick().Add(this, [this] {
            std::vector<float>& row = heights[Network::Tick()];
            for (float i = 0; i < 20; i++) row.push_back(WaterManager::GetWaterHeight({i * 7, 0, i * i}));
        });
    }
    std::map<uint32_t, std::vector<float>> heights;
};
} // namespace

TEST(Water, HostAndGuestSeeTheSameWavesAtTheSameTick) {
    GameWorld guest;
    guest.Run(1.3f); // their clocks differ
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer.operator bool(); }));
    guest.Join();
    ASSERT_TRUE(guest.Until([] { return Player::LocalPlayer.operator bool(); }));

    Gauge atGuest;
    host.Enter();
    Gauge atHost;
    host.Run(2);
    int compared = 0;
    for (const auto& [tick, heights] : atHost.heights) {
        auto same = atGuest.heights.find(tick);
        if (same == atGuest.heights.end()) continue;
        compared++;
        for (size_t i = 0; i < heights.size(); i++) ASSERT_NEAR(heights[i], same->second[i], 1e-4f);
    }
    EXPECT_GT(compared, 30);
}

TEST(Water, WavesStayNearTheLevel) {
    GameWorld game;
    float level = WaterManager::WaterHeight(), reach = 0.03f * Scenes::FindObject("Surface")->LocalScale().x;
    float highest = 0;
    for (float x = 0; x < 500; x++) {
        float height = WaterManager::GetWaterHeight({x, 0, x * 0.3f}) - level;
        highest = std::max(highest, height);
        ASSERT_LE(std::fabs(height), reach + 1e-5f);
    }
    EXPECT_GT(highest, reach / 2);
    EXPECT_TRUE(WaterManager::IsUnderWater({0, level - 1, 0}));
    EXPECT_NEAR(WaterManager::GetWaterInfo({0, level - 1, 0}).depth, 1, reach);
}
