#include "engine/animation/Spring6.h"
#include <gtest/gtest.h>

TEST(Spring6Test, MovesTheSameAtAnyFrameRate) {
    for (Spring6::Drive drive : {Spring6::Drive{100, 2}, {100, 20}, {100, 60}, {0, 5}, {0, 0}}) {
        Spring6 slow;
        slow.move = slow.turn = drive;
        slow.position = {0, 1, 0};
        slow.velocity = {2, 0, 0};
        slow.rotation = Quat::Euler(0, 40, 0);
        slow.targetRotation = Quat::Euler(0, 10, 0);
        Spring6 fast = slow;
        slow.Advance(0.1f);
        // Adding up the forces in tiny steps gives the same result.
        Vec3 position{0, 1, 0}, velocity{2, 0, 0};
        for (int i = 0; i < 1000; i++) {
            fast.Advance(0.0001f);
            velocity += (position * -drive.spring - velocity * drive.damper) * 0.0001f;
            position += velocity * 0.0001f;
        }
        EXPECT_LT(Distance(slow.position, fast.position), 1e-3f) << drive.spring << " " << drive.damper;
        EXPECT_LT(Distance(slow.velocity, fast.velocity), 1e-2f);
        EXPECT_LT(Distance(slow.position, position), 5e-3f);
        EXPECT_LT(Angle(slow.rotation, fast.rotation), 0.2f);
        // A distance of 1 metre and a turn of 30 degrees shrink in the same way.
        EXPECT_NEAR(DeltaAngle(10, slow.rotation.ToEuler().y) / 30, slow.position.y, 1e-3f);
    }
}

TEST(Spring6Test, NoSpringIsTooStiff) {
    Spring6 spring;
    spring.move = spring.turn = {1e6f, 1e5f};
    spring.position = {3, 0, 0};
    spring.rotation = Quat::Euler(170, 0, 0);
    for (int i = 0; i < 50; i++) spring.Advance(0.05f);
    EXPECT_LT(spring.position.Length(), 1e-3f);
    EXPECT_LT(Angle(spring.rotation, Quat::Identity), 0.1f);
}
