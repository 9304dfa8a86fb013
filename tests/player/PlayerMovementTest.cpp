#include "engine/physics/Body.h"
#include "player/InputBlock.h"
#include "player/PlayerTest.h"

using PlayerMovementTest = PlayerTest;

static bool menuIsOpen = false;
static InputBlock menu([] { return menuIsOpen; });

TEST_F(PlayerMovementTest, StartsAndStopsAtOnce) {
    Stick({0, 1}, 0.2f);
    EXPECT_NEAR(Speed(), 4, 0.1f);
    Press(GamepadButton::LeftStick);
    game.Run(0.3f);
    EXPECT_NEAR(Speed(), 7, 0.1f);
    float z = Position().z;
    Stick({}, 0.5f);
    EXPECT_LT(Speed(), 0.1f);
    EXPECT_LT(Position().z - z, 0.7f);
    Stick({0, 1}, 0.5f); // the sprint ended when the stick was released
    EXPECT_NEAR(Speed(), 4, 0.1f);
}

TEST_F(PlayerMovementTest, JumpsAboutAMetreHigh) {
    Press(GamepadButton::South);
    float top = 0, seconds = 2 * GameWorld::FrameSeconds;
    for (; Position().y > Standing + 0.2f || seconds < 0.2f; seconds += 2 * GameWorld::FrameSeconds) {
        Press(GamepadButton::South); // does nothing in the air
        top = std::max(top, Position().y - Standing);
        ASSERT_LT(seconds, 2);
    }
    EXPECT_NEAR(top, 1.1f, 0.1f);
    EXPECT_NEAR(seconds, 0.78f, 0.08f);
}

TEST_F(PlayerMovementTest, JumpsAMomentAfterTheEdge) {
    Place({0, Standing, 29});
    Stick({0, 1});
    ASSERT_TRUE(game.Until([] { return !Me().Movement()->Grounded(); }));
    Press(GamepadButton::South);
    EXPECT_GT(Me().Movement()->Velocity().y, 4);
    game.Run(0.1f);
    Press(GamepadButton::South); // a second jump isn't possible
    EXPECT_LT(Me().Movement()->Velocity().y, 4);
}

TEST_F(PlayerMovementTest, TakesStepsAndSlopes) {
    struct Lane {
        float x, seconds, height; // the player walks from z = 5; `height` is reached after `seconds`
    } lanes[] = {{-4, 1.3f, 0.2f}, {-8, 1.3f, 0.3f}, {-12, 1.3f, 0},
                 {6, 1.8f, 1.55f}, {12, 1.8f, 2.5f}, {18, 3, 0}};
    for (const Lane& lane : lanes) {
        Place({lane.x, Standing, 5});
        Stick({0, 1}, lane.seconds);
        EXPECT_NEAR(Position().y - Standing, lane.height, 0.15f) << lane.x;
        Stick({}, 1);
        Vec3 rest = Position();
        game.Run(2);
        EXPECT_LT(Distance(Position(), rest), 0.01f) << "slides at " << lane.x;
    }
}

// Who ran about on a boat went over its side.
TEST_F(PlayerMovementTest, RunsOverNothingThatIsTooHighToStepOn) {
    Place({-12, Standing, 5});
    Stick({0, 1}, 0.06f);
    Press(GamepadButton::LeftStick);
    game.Run(1);
    EXPECT_NEAR(Position().y, Standing, 0.1f);
}

// The player once flew 10 m up such a wall.
TEST_F(PlayerMovementTest, JumpsNoHigherAtALeaningWall) {
    Scenes::FindObject("Slope 60")->SetRotation(Quat::Euler(-84, 0, 0));
    Place({18, Standing, 7});
    Stick({0, 1}, 0.06f);
    Press(GamepadButton::LeftStick);
    game.Run(0.2f);
    Press(GamepadButton::South);
    float top = 0;
    game.Until([&top] {
        top = std::max(top, Position().y - Standing);
        return Me().Movement()->Velocity().y < -2;
    });
    EXPECT_NEAR(top, 1.2f, 0.3f);
}

TEST_F(PlayerMovementTest, StaysDownUnderALowCeiling) {
    Place({0, Standing, -6}, 180);
    Press(GamepadButton::East);
    Stick({0, 1}, 2);
    EXPECT_NEAR(Speed(), 2, 0.1f);
    EXPECT_LT(Position().z, -9);
    Press(GamepadButton::East);
    game.Run(0.3f);
    EXPECT_TRUE(Me().IsCrouching());
    ASSERT_TRUE(game.Until([] { return !Me().IsCrouching(); }, 3));
    game.Run(0.3f);
    EXPECT_LT(Position().z, -12);
    EXPECT_NEAR(Position().y, Standing, 0.01f);
}

TEST_F(PlayerMovementTest, SwimsAndKnowsHowMuchAirItHas) {
    const PlayerMovement& movement = *Me().Movement();
    Place({0, 4, 35});
    ASSERT_TRUE(game.Until([&] { return movement.IsSwimming(); }));
    game.Run(0.1f);
    EXPECT_GT(movement.Velocity().y, -0.1f); // sinks slowly, however deep the fall was
    ASSERT_TRUE(game.Until([&] { return movement.AirPercent() == 0; }, 30));
    Place({0, -7, 45});
    float strokes[8];
    for (float& stroke : strokes) {
        Press(GamepadButton::South);
        stroke = movement.Velocity().y;
        game.Run(0.4f);
    }
    EXPECT_GT(strokes[4], 5);
    EXPECT_LT(strokes[7], strokes[4]) << "the arms grow tired";
    ASSERT_TRUE(game.Until([&] { return movement.AirPercent() == 1; }));
}

TEST_F(PlayerMovementTest, BreathesWithTheHeadNotWithTheCameraBehindIt) {
    Me().Camera()->ToggleThirdPerson(true);
    for (auto [up, height, air] : {std::tuple{60.0f, 0.0f, 1.0f}, {-120.0f, -2.0f, 0.0f}}) {
        Place({0, height, 35});
        Me().Camera()->AddTouchLook({0, up}); // the camera sinks into the sea, or rises out of it
        game.Run(3);
        EXPECT_EQ(Me().CamObject()->Position().y < 0, air == 1);
        EXPECT_EQ(Me().Movement()->AirPercent(), air);
    }
}

TEST_F(PlayerMovementTest, HeedsNothingWhileAMenuIsOpen) {
    Stick({0, 1}, 0.3f);
    menuIsOpen = true;
    game.Run(0.5f);
    EXPECT_LT(Speed(), 0.1f);
    Press(GamepadButton::South);
    EXPECT_NEAR(Position().y, Standing, 0.01f);
    menuIsOpen = false;
    game.Run(0.3f);
    EXPECT_NEAR(Speed(), 4, 0.1f) << "the stick is still held";
}

TEST_F(PlayerMovementTest, IsPushedAndThrown) {
    Me().Movement()->Knockback({10, 6, 0});
    game.Run(0.1f);
    EXPECT_GT(Position().x, 0.6f);
    EXPECT_GT(Position().y, Standing + 0.4f);
    game.Run(2);
    EXPECT_LT(Speed(), 0.1f);
}
