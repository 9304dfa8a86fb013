#include "core/VantelUtils.h"
#include "engine/math/Math.h"
#include <gtest/gtest.h>

TEST(VantelUtils, TurnsTheShortestWay) {
    Quat from = Quat::Euler(0, 20, 0);
    EXPECT_NEAR(VantelUtils::GetAngularVelocityToTarget(from, Quat::Euler(0, 290, 0)).y, -Pi / 2, 1e-4f);
    EXPECT_NEAR(VantelUtils::GetAngularVelocityToTarget(from, from).Length(), 0, 1e-3f);
    EXPECT_TRUE(VantelUtils::AreQuaternionsEqual(from, {-from.x, -from.y, -from.z, -from.w}, 0.001f));
}
