#include "GameFramework/ShaderDefine.h"
#include "GameFramework/UI/SpinWithMouse.h"
#include "GameFramework/UI/TweenAlpha.h"
#include "GameFramework/UI/TweenColor.h"
#include "GameFramework/UI/TweenFOV.h"
#include "GameFramework/UI/TweenFill.h"
#include "GameFramework/UI/TweenGraphicEnable.h"
#include "GameFramework/UI/TweenPosition.h"
#include "GameFramework/UI/TweenReset.h"
#include "GameFramework/UI/TweenRotation.h"
#include "GameFramework/UI/TweenScale.h"
#include "GameFramework/UI/TweenTransform.h"
#include "GameFramework/UI/TweenVolume.h"
#include "GameFramework/UI/UIPlayTween.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/RawInput.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include <gtest/gtest.h>

using namespace GameFramework;

namespace {
struct TweenTest : testing::Test {
    World world;
    Object& screen = Object::Create("Screen")->Add<Canvas>()->object;
    Object& part = Object::Create("Part", &screen)->Add<Picture>()->object;

    TweenTest() { Canvas::SetScreenSize({1000, 1000}); }
    static void Run(float seconds) {
        for (int i = static_cast<int>(std::lround(seconds * 100)); i > 0; i--) FrameLoop::Run(0.01f);
    }
    TweenPosition* Moving(void (*configure)(TweenPosition&) = [](TweenPosition&) {}) {
        auto* tween = part.Add<TweenPosition>();
        tween->to = {1, 0, 0};
        configure(*tween);
        FrameLoop::Run(0); // starts the tweener's clock
        return tween;
    }
    float X() const { return part.LocalPosition().x; }
};
} // namespace

TEST_F(TweenTest, OneThatRunsOnceEndsAndTellsIt) {
    int ends = 0;
    auto* tween = Moving([](TweenPosition& t) { t.delay = 0.5f; });
    EventDelegate::Add(tween->onFinished, {tween, [&] { ends++; }});
    EventDelegate later(tween, [&] { ends += 100; });
    EventDelegate::Add(tween->onFinished, {tween,
                                           [&] {
                                               ends += 10;
                                               tween->AddOnFinished(later);
                                           },
                                           true});
    Run(0.49f);
    EXPECT_EQ(X(), 0);
    Run(0.51f);
    EXPECT_NEAR(X(), 0.5f, 0.03f);
    EXPECT_EQ(ends, 0);
    Run(0.6f);
    EXPECT_EQ(X(), 1);
    EXPECT_FALSE(tween->IsEnabled());
    EXPECT_EQ(ends, 11);
    auto* next = Object::Create("Next")->Add<TweenAlpha>();
    next->SetEnabled(false);
    tween->eventReceiver = &next->object;
    tween->callWhenFinished = "PlayForward";
    tween->PlayReverse(); // waits for the delay again, then goes back
    Run(0.4f);
    EXPECT_EQ(X(), 1);
    Run(1.2f);
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(ends, 112);
    EXPECT_TRUE(next->IsEnabled());
}

TEST_F(TweenTest, OthersGoOnAsTheirStyleSays) {
    auto* tween = Moving([](TweenPosition& t) { t.style = TweenStyle::PingPong; });
    FrameLoop::Run(1.25f);
    EXPECT_NEAR(X(), 0.75f, 0.001f);
    FrameLoop::Run(1);
    EXPECT_NEAR(X(), 0.25f, 0.001f);
    EXPECT_EQ(tween->direction(), Direction::Forward);
    tween->style = TweenStyle::Loop;
    FrameLoop::Run(2.05f);
    EXPECT_NEAR(X(), 0.3f, 0.001f);
    tween->Toggle();
    FrameLoop::Run(0.5f);
    EXPECT_NEAR(X(), 0.8f, 0.001f);
}

TEST_F(TweenTest, MethodsAndCurvesShapeTheWay) {
    auto* tween = Moving();
    auto at = [&](TweenMethod method, float factor, bool isSteep = false) {
        tween->method = method;
        tween->steeperCurves = isSteep;
        tween->Sample(factor, false);
        return X();
    };
    EXPECT_NEAR(at(TweenMethod::BounceIn, 0.2f), 0.30274f, 1e-5f);
    EXPECT_NEAR(at(TweenMethod::BounceOut, 0.8f), 1 - 0.30274f, 1e-5f);
    EXPECT_NEAR(at(TweenMethod::EaseIn, 1 / 3.0f), 0.13397f, 1e-4f);
    EXPECT_NEAR(at(TweenMethod::EaseOut, 1 / 3.0f, true), 0.75f, 1e-4f);
    EXPECT_NEAR(at(TweenMethod::EaseInOut, 0.25f), 0.09085f, 1e-4f);
    tween->animationCurve = Curve::Linear(0, 0, 1, 2);
    EXPECT_EQ(at(TweenMethod::Linear, 3), 2); // the curve may go beyond 1, the time may not
    tween->ignoreX = true;
    tween->Sample(0, false);
    EXPECT_EQ(X(), 2);
}

TEST_F(TweenTest, ClocksStandStillOnlyForThoseWhoFollowTheGame) {
    Time::SetScale(0);
    auto* tween = Moving();
    Run(0.5f);
    EXPECT_NEAR(X(), 0.5f, 0.02f);
    tween->ignoreTimeScale = false;
    Run(0.5f);
    EXPECT_NEAR(X(), 0.5f, 0.02f);
}

TEST_F(TweenTest, CodeBeginsFromWhereThingsAre) {
    part.Get<Picture>()->SetFill(0.5f);
    part.Add<TweenFill>()->tweenGroup = 3;
    auto* tween = UITweener::Begin<TweenFill>(part, 1, 0.9f);
    EXPECT_EQ(tween->from, 0.5f);
    EXPECT_EQ(tween->tweenGroup, 0); // a tweener in a group isn't reused
    EXPECT_EQ(UITweener::Begin<TweenFill>(part, 0, 0.2f), tween);
    EXPECT_EQ(part.Get<Picture>()->Fill(), 0.2f);
    EXPECT_FALSE(tween->IsEnabled());
}

TEST_F(TweenTest, SomeDoMoreThanMix) {
    auto* shows = part.Add<TweenGraphicEnable>();
    shows->Sample(0.4f, false);
    EXPECT_TRUE(part.Get<Picture>()->IsEnabled());
    shows->Sample(0.5f, false);
    EXPECT_FALSE(part.Get<Picture>()->IsEnabled());

    Object* to = Object::Create("Hand");
    to->SetPose({4, 0, 0}, Quat::Euler(0, 90, 0));
    auto* follows = Object::Create("Cup")->Add<TweenTransform>();
    follows->to = to;
    follows->parentWhenFinished = true;
    follows->Sample(0.25f, false);
    EXPECT_NEAR(follows->object.Position().x, 1, 1e-5f);
    to->SetPosition({8, 0, 0});
    follows->Sample(1, true);
    EXPECT_EQ(follows->object.Parent(), to);
    EXPECT_EQ(follows->object.LocalPosition(), Vec3());
}

TEST_F(TweenTest, SilentSourcesAreOff) {
    auto* source = part.Add<AudioSource>();
    source->SetVolume(0);
    source->SetEnabled(false);
    UITweener::Begin<TweenVolume>(part, 0.5f, 0.4f, 0.2f);
    Run(0.1f);
    EXPECT_FALSE(source->IsEnabled());
    Run(0.7f);
    EXPECT_TRUE(source->IsEnabled());
    EXPECT_EQ(source->Volume(), 0.4f);
    UITweener::Begin<TweenVolume>(part, 0.5f, 0.0f);
    Run(0.6f);
    EXPECT_FALSE(source->IsEnabled());
}

TEST_F(TweenTest, WhatATweenerNeedsIsAdded) {
    Object* empty = Object::Create("Empty");
    UITweener::Begin<TweenFOV>(*empty, 0, 30.0f);
    EXPECT_EQ(empty->Get<Camera>()->Fov(), 30);
    UITweener::Begin<TweenVolume>(*empty, 0, 0.5f);
    EXPECT_EQ(empty->Get<AudioSource>()->Volume(), 0.5f);
    auto* model = Object::Create("Model")->Add<MeshRenderer>();
    UITweener::Begin<TweenColor>(model->object, 0, Color(1, 0, 0, 1));
    UITweener::Begin<TweenAlpha>(model->object, 0, 0.5f);
    EXPECT_EQ(model->object.Get<TweenColor>()->value(), Color(1, 0, 0, 0.5f));
    EXPECT_EQ(Object::Create("Other")->Add<MeshRenderer>()->GetMaterial()->Get(ShaderDefine::BaseColor).y, 1);
}

TEST_F(TweenTest, WhatAppearsBeginsAnew) {
    auto* tween = Moving();
    screen.Add<TweenReset>();
    Run(2);
    EXPECT_EQ(X(), 1);
    screen.SetActive(false);
    screen.SetActive(true);
    EXPECT_EQ(X(), 0); // set at once, before the next picture is drawn
    Run(0.5f);
    EXPECT_NEAR(X(), 0.5f, 0.03f);
    EXPECT_TRUE(tween->IsEnabled());
}

TEST_F(TweenTest, PointingPlaysForwardAndLeavingBack) {
    auto* tween = Moving([](TweenPosition& t) { t.SetEnabled(false); });
    auto* trigger = part.Add<UIPlayTween>();
    trigger->trigger = Trigger::OnHover;
    int ends = 0;
    EventDelegate::Add(trigger->onFinished, {trigger, [&] { ends++; }});
    RawInput::MoveMouse({500, 500}, {});
    Run(1.1f);
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(ends, 1);
    RawInput::MoveMouse({0, 0}, {});
    Run(1.1f);
    EXPECT_EQ(X(), 0);
    RawInput::MoveMouse({500, 500}, {});
    Run(0.5f);
    part.SetActive(false); // while the part is inactive, it can't notice that the mouse leaves
    EXPECT_EQ(X(), 0);
    trigger->trigger = Trigger::OnHoverTrue;
    tween->from = {5, 0, 0};
    trigger->Play(true);
    EXPECT_EQ(X(), 0); // Play doesn't activate an inactive part by itself
}

TEST_F(TweenTest, ATargetComesAndGoesWithItsTweeners) {
    Object* window = Object::Create("Window", &screen);
    window->Add<TweenAlpha>()->duration = 0.2f;
    window->Add<TweenScale>()->duration = 0.4f;
    window->Add<TweenRotation>()->tweenGroup = 1;
    window->SetActive(false);
    auto* trigger = part.Add<UIPlayTween>();
    trigger->tweenTarget = window;
    trigger->ifDisabledOnPlay = EnableCondition::EnableThenPlay;
    trigger->disableWhenFinished = DisableCondition::DisableAfterReverse;
    trigger->Play(true);
    EXPECT_TRUE(window->IsActive());
    Run(0.6f);
    EXPECT_TRUE(window->IsActive());
    trigger->Play(false);
    Run(0.3f);
    EXPECT_TRUE(window->IsActive()); // the slower tweener is still running
    Run(0.2f);
    EXPECT_FALSE(window->IsActive());
}

TEST_F(TweenTest, WhatIsSpunTurnsOnForAWhile) {
    part.Add<SpinWithMouse>();
    ScreenRect::Of(part).SetSize({1000, 1000});
    auto yaw = [&] { return DeltaAngle(0, part.LocalRotation().ToEuler().y); };
    RawInput::PutFinger(1, {100, 500}, true);
    FrameLoop::Run(0.1f);
    RawInput::MoveFinger(1, {200, 500});
    FrameLoop::Run(0.1f);
    EXPECT_NEAR(yaw(), -36, 0.1f);
    RawInput::LiftFinger(1);
    Run(0.05f);
    float turned = yaw();
    EXPECT_LT(turned, -40);
    Run(2);
    float rest = yaw();
    Run(1);
    EXPECT_EQ(yaw(), rest);
    part.SetActive(false);
    part.SetActive(true);
    EXPECT_NEAR(yaw(), 0, 1e-3f);
}

TEST_F(TweenTest, ListsOfCallbacksMayChangeWhileTheyRun) {
    LogCapture log;
    auto* tween = Moving();
    EventDelegate::List list;
    std::string heard;
    EventDelegate stop(tween, "Toggle");
    EventDelegate::Add(list, stop);
    EventDelegate::Add(list, stop);
    EXPECT_EQ(list.size(), 1u);
    EventDelegate::Add(list, {tween, [&] {
                                  heard += "1";
                                  EXPECT_TRUE(EventDelegate::Remove(list, stop));
                                  throw std::runtime_error("no");
                              }});
    EventDelegate third(tween, [&] { heard += "3"; });
    EventDelegate::Add(list, {tween,
                              [&] {
                                  heard += "2";
                                  EventDelegate::Add(list, third);
                              },
                              true});
    EventDelegate::Execute(list);
    EXPECT_EQ(heard, "123");
    EXPECT_TRUE(EventDelegate::Remove(list, third));
    EXPECT_EQ(list.size(), 1u);
    EXPECT_TRUE(log.Contains("no"));
    EXPECT_FALSE(EventDelegate(nullptr, "Toggle").Execute());
}

TEST(UiTools, ShowSomethingOfWhatTheyActivate) {
    World world;
    Object *stick = Object::Create("Stick", Object::Create("Canvas")), *knob = Object::Create("Knob", stick);
    EXPECT_EQ(UiTools::GetHierarchy(knob), "Canvas\\Stick\\Knob");
    EXPECT_EQ(UiTools::GetHierarchy(nullptr), "");
    knob->SetActive(false);
    UiTools::SetActive(stick, true);
    EXPECT_TRUE(knob->IsActive());
    knob->SetActive(false);
    Object::Create("Ring", stick);
    UiTools::SetActive(stick, true);
    EXPECT_FALSE(knob->IsActive());
}

TEST(UiTools, CallMethodsByName) {
    World world;
    LogCapture log;
    Object *root = Object::Create("Root"), *child = Object::Create("Child", root);
    for (Object* object : {root, child}) {
        object->Add<Picture>();
        object->Add<TweenPosition>()->SetEnabled(false);
    }
    UiTools::Execute(*root, "PlayForward");
    EXPECT_TRUE(root->Get<TweenPosition>()->IsEnabled());
    EXPECT_FALSE(child->Get<TweenPosition>()->IsEnabled());
    UiTools::ExecuteAll(*root, "PlayForward");
    EXPECT_TRUE(child->Get<TweenPosition>()->IsEnabled());
    Json backwards;
    Json::Parse("false", backwards);
    UiTools::Broadcast("Play", backwards);
    EXPECT_EQ(root->Get<TweenPosition>()->direction(), Direction::Reverse);
    EXPECT_EQ(log.Text(), "");
}

TEST(UiTools, KnowWhatACameraSees) {
    World world;
    auto* camera = Object::Create("Camera")->Add<Camera>();
    camera->object.SetPose({0, 0, 5}, Quat::Euler(0, 90, 0));
    camera->SetFov(90);
    auto check = [&] {
        UiTools::Points corners = UiTools::GetWorldCorners(*camera, 10),
                        sides = UiTools::GetSides(*camera, 10);
        EXPECT_NEAR(Distance(corners[1] - corners[0], {0, 20, 0}), 0, 1e-3f);
        EXPECT_NEAR(Distance(sides[0], (corners[0] + corners[1]) / 2), 0, 1e-3f);
        EXPECT_NEAR(Distance(UiTools::GetSides(*camera, 10, &camera->object)[1], {0, 10, 10}), 0, 1e-3f);
    };
    check();
    camera->SetFlat(10);
    check();
}

TEST(UiTools, NameKeysShortly) {
    struct {
        Key key;
        const char* caption;
    } captions[] = {{"n", "N"}, {"7", "7"},          {"f12", "F12"}, {"numpad0", "K0"},
                    {"f", "F"}, {"backspace", "BS"}, {"menu", ""},   {"backslash", "\\"}};
    for (const auto& [key, caption] : captions) EXPECT_EQ(UiTools::KeyToCaption(key), caption);
}
