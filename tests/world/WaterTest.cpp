/*
 * Runs simulated game worlds and checks the sea in them: equal waves on host and guest, bounded
 * wave height, surface tiles that follow a target, and thicker fog once the camera is submerged.
 * Tests build a GameWorld before using the static WaterManager, then let time pass with Run or
 * Until wherever a result depends on it.
 */
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/WaterRenderer.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "player/Player.h"
#include "support/GameWorld.h"
#include "world/WaterManager.h"
#include <gtest/gtest.h>
#include <map>

namespace {
// Measures the height of the sea at each tick.
struct Gauge : Tracked {
    Gauge() {
        // The callback captures this, so a Gauge must stay at one address while subscribed. The
        // event is reached statically, so the world current at construction decides whose ticks
        // are recorded.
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
    guest.Run(1.3f); // the clocks of host and guest differ
    GameWorld host;
    host.Host();
    ASSERT_TRUE(host.Until([] { return Player::LocalPlayer.operator bool(); }));
    guest.Join();
    ASSERT_TRUE(guest.Until([] { return Player::LocalPlayer.operator bool(); }));

    Gauge atGuest;
    // Makes the host current first; otherwise both gauges would listen to the guest and compare it
    // with itself.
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
    // Ticks recorded on one side only are skipped, so without this minimum the test could pass
    // having compared nothing.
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
    // A flat sea would also pass the upper bound, so some crest must exceed half the reach.
    EXPECT_GT(highest, reach / 2);
    EXPECT_TRUE(WaterManager::IsUnderWater({0, level - 1, 0}));
    EXPECT_NEAR(WaterManager::GetWaterInfo({0, level - 1, 0}).depth, 1, reach);
}

TEST(Water, LiesAroundWhoeverLooksAtIt) {
    GameWorld game;
    Object* target = Object::Create("Boat");
    auto tiles = Scenes::FindAll<WaterRenderer>();
    auto places = [&] {
        std::vector<Vec3> positions;
        for (auto* tile : tiles) positions.push_back(tile->object.Position());
        return positions;
    };
    WaterManager::SetCustomWaterTarget(target);
    game.Run(0.1f);
    auto before = places();
    const float size = 400;
    auto moved = [&](Vec3 to) {
        target->SetPosition(to);
        game.Run(0.1f);
        auto after = places();
        int count = 0;
        for (size_t i = 0; i < after.size(); i++) {
            count += after[i] != before[i];
            // The expected centre snaps to whole tiles: x = 160 gives round(0.4) = 0, while x =
            // 400 gives 1.
            Vec3 offset = after[i] - Vec3{std::round(to.x / size), 0, std::round(to.z / size)} * size;
            EXPECT_LE(std::max(std::fabs(offset.x), std::fabs(offset.z)), size);
        }
        // std::unique detects only adjacent duplicates, so equal places must be sorted together
        // first.
        std::sort(after.begin(), after.end(),
                  [](Vec3 a, Vec3 b) { return std::pair(a.x, a.z) < std::pair(b.x, b.z); });
        EXPECT_EQ(std::unique(after.begin(), after.end()), after.end());
        // Sorting broke the tile order, so positions are fetched again to keep index i on one
        // tile.
        before = places();
        return count;
    };
    EXPECT_EQ(moved({size * 0.4f, 0, 0}), 0);
    // The tiles form a 3 by 3 grid. One column over, 6 places overlap and 3 tiles move; the
    // diagonal step from (1, 0) to (0, -1) keeps 4 and moves 5; the last jump keeps none.
    EXPECT_EQ(moved({size, 0, 0}), 3);
    EXPECT_EQ(moved({0, 0, -size}), 5);
    EXPECT_EQ(moved({size * 5, 0, -size * 3}), 9);
}

TEST(Water, FillsThePictureWhenTheEyesAreInIt) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return Player::LocalPlayer.operator bool(); }));
    auto* eyes = Object::Create("Eyes")->Add<Camera>();
    GameInfo::CurCamera = eyes;
    auto fogAt = [&](float aboveSurface) {
        Vec3 place{0, 0, -200};
        eyes->object.SetPosition({0, WaterManager::GetWaterHeight(place) + aboveSurface, -200});
        game.Run(GameWorld::FrameSeconds);
        return Environment::Now->fogDensity;
    };
    float air = fogAt(5);
    EXPECT_GT(fogAt(-0.05f), air * 5);
    // Running after the submerged case, this also shows that the fog returns exactly to its
    // earlier value.
    EXPECT_EQ(fogAt(0.15f), air);
}
