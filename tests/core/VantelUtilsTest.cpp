#include "core/VantelUtils.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include <gtest/gtest.h>

TEST(VantelUtils, TurnsTheShortestWay) {
    Quat from = Quat::Euler(0, 20, 0);
    EXPECT_NEAR(VantelUtils::GetAngularVelocityToTarget(from, Quat::Euler(0, 290, 0)).y, -Pi / 2, 1e-4f);
    EXPECT_NEAR(VantelUtils::GetAngularVelocityToTarget(from, from).Length(), 0, 1e-3f);
    EXPECT_TRUE(VantelUtils::AreQuaternionsEqual(from, {-from.x, -from.y, -from.z, -from.w}, 0.001f));
}

// Half a minute at any frame rate ends in the target, without bursting on the way.
TEST(VantelUtils, SpringsComeToRest) {
    World world;
    for (float frame : {1 / 120.0f, 0.1f}) {
        Quat rotation, target = Quat::Euler(30, 90, 0);
        Vec3 velocity;
        for (float time = 0; time < 30; time += frame) {
            FrameLoop::Run(frame);
            VantelUtils::SimulateSpringRotation(rotation, velocity, target, 3000, 6);
            ASSERT_LT(Angle(rotation, target), 120) << frame;
        }
        EXPECT_NEAR(Angle(rotation, target), 0, 0.5f) << frame;
    }
}
