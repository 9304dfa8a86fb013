#include "engine/animation/IK.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include <gtest/gtest.h>

// An arm of two bones, each one metre long, that hangs from a turned body with a slight bend forward.
struct IKTest : testing::Test {
    World world;
    Object* body = Object::Create("Body");
    Object* upper = Object::Create("Upper", body);
    Object* lower = Object::Create("Lower", upper);
    Object* hand = Object::Create("Hand", lower);
    Object* target = Object::Create("Goal");
    IK* ik = nullptr;

    IKTest() {
        body->SetPose({10, 5, 0}, Quat::Euler(0, 90, 0));
        upper->SetLocalRotation(Quat::Euler(-10, 0, 0));
        lower->SetLocalPose({0, -1, 0}, Quat::Euler(20, 0, 0));
        hand->SetLocalPosition({0, -1, 0});
    }
    void Begin(std::string_view fields = "{}") {
        hand->SetActive(false);
        ik = hand->Add<IK>();
        ik->Target = target;
        Json json;
        Json::Parse(fields, json);
        ReadContext context("test");
        IK::TypeInfo.Read(static_cast<Component*>(ik), json, context);
        hand->SetActive(true);
    }
    void ReachFor(Vec3 inBody) {
        target->SetPosition(body->ToWorld(inBody));
        FrameLoop::Run(0.02f);
    }
    Vec3 InBody(Object* node) const { return body->ToLocal(node->Position()); }
};

static void ExpectAt(Vec3 a, Vec3 b, float tolerance = 1e-3f) {
    EXPECT_LT(Distance(a, b), tolerance) << a.x << " " << a.y << " " << a.z;
}

TEST_F(IKTest, ReachesWhatIsInReachAndPointsAtTheRest) {
    Begin(R"({"_iterations": 50})");
    for (Vec3 goal : {Vec3{0, -1, 0.9f}, {0.5f, 0.5f, 1}, {0.1f, -1.8f, 0}}) {
        ReachFor(goal);
        ExpectAt(InBody(hand), goal, 2e-3f);
        ExpectAt(InBody(upper), {});
        EXPECT_NEAR(Distance(upper->Position(), lower->Position()), 1, 1e-3f);
        ExpectAt(upper->Rotation() * Vec3{0, -1, 0}, (lower->Position() - upper->Position()).Normalized());
    }
    ReachFor({0, 0, 5});
    ExpectAt(InBody(lower), {0, 0, 1});
    ExpectAt(InBody(hand), {0, 0, 2});
}

TEST_F(IKTest, StretchesAndShrinksBack) {
    Begin(R"({"_enableStretch": true})");
    ReachFor({0, -3, 0});
    float stretch = lower->LocalScale().y;
    EXPECT_GT(stretch, 1.5f);
    EXPECT_FLOAT_EQ(hand->LocalScale().y, 1 / stretch);
    ExpectAt(InBody(hand), {0, -1 - stretch, 0});
    ReachFor({0, -1, 1});
    ExpectAt(lower->LocalScale(), Vec3::One);
    ExpectAt(hand->LocalScale(), Vec3::One);
}

TEST_F(IKTest, BendsTowardsThePole) {
    Begin();
    Object* pole = Object::Create("Pole", body);
    *IK::TypeInfo.FindField("_pole")->As<Ref<Object>>(static_cast<Component*>(ik)) = pole;
    for (float side : {-1.0f, 1.0f}) {
        pole->SetLocalPosition({side * 3, -1, 0});
        ReachFor({0, -1.4f, side * 0.01f});
        EXPECT_GT(InBody(lower).x * side, 0.5f);
        EXPECT_NEAR(InBody(lower).z, 0, 0.02f);
    }
}

TEST_F(IKTest, RestsWhileTheTargetDoes) {
    Begin();
    for (int i = 0; i < 2; i++) ReachFor({0, -1, 1});
    lower->SetLocalPosition({0, -7, 0});
    ReachFor({0, -1, 1});
    ExpectAt(lower->LocalPosition(), {0, -7, 0});
    body->SetPosition({}); // the target stands still, but moves relative to the arm
    FrameLoop::Run(0.02f);
    EXPECT_NEAR(lower->LocalPosition().Length(), 1, 1e-3f);
}

TEST_F(IKTest, AChainThatIsTooLongIsReportedOnce) {
    LogCapture log;
    Begin(R"({"_chainLength": 4})");
    for (int i = 0; i < 3; i++) ReachFor({0, 0, static_cast<float>(i)});
    EXPECT_EQ(log.Text().find("The chain value is longer than the ancestor chain!"),
              log.Text().rfind("The chain value is longer than the ancestor chain!"));
    EXPECT_TRUE(log.Contains("IK on \"Hand\" failed"));
}
