#include "GameFramework/MonoSingleton.h"
#include "GameFramework/Setter.h"
#include "engine/core/Log.h"
#include "engine/scene/Frame.h"
#include <gtest/gtest.h>

namespace {
class Weather : public Component {
    COMPONENT(Weather, Component)
public:
    static inline Static<Ref<Weather>> Instance;

protected:
    void OnCreate() override { Setter::SetSingleInstance(Instance, this); }
};
class Clock : public GameFramework::MonoSingleton<Clock> {
    COMPONENT(Clock, MonoSingleton)
public:
    int awakened = 0;

protected:
    void OnAwake() override { awakened++; }
};
} // namespace
FIELDS(Weather)
FIELDS(Clock)

TEST(Setter, KeepsTheNewestManagerAndTheOldOnesObject) {
    World world;
    LogCapture log;
    Ref<Object> first = Object::Create("sky");
    first->Add<Weather>();
    EXPECT_EQ(log.Text(), "");
    auto* second = Object::Create("new sky")->Add<Weather>();
    FrameLoop::Run(0.02f);
    EXPECT_EQ(*Weather::Instance, second);
    EXPECT_TRUE(first && !first->Get<Weather>());
    EXPECT_EQ(log.Text(), "warning: Instance was already set on sky, destroying Weather, located on sky\n");
}

TEST(MonoSingleton, KeepsTheFirstAndMakesOneOnDemand) {
    World world;
    Clock* clock = Clock::Instance();
    EXPECT_EQ(clock->object.Name(), "Clock");
    Ref<Object> later = Object::Create("later");
    later->Add<Clock>();
    FrameLoop::Run(0.02f);
    EXPECT_FALSE(later);
    EXPECT_EQ(Clock::Instance(), clock);
    EXPECT_EQ(clock->awakened, 1);
}
