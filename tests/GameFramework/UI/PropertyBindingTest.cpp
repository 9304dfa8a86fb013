#include "GameFramework/UI/PropertyBinding.h"
#include "GameFramework/UI/EventDelegate.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/Frame.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include <gtest/gtest.h>

using namespace GameFramework;

namespace {
struct PropertyBindingTest : testing::Test {
    World world;
    Object& part = *Object::Create("Part");
    Slider* slider = part.Add<Slider>();
    Picture* picture = part.Add<Picture>();
    Label* label = Object::Create("Text")->Add<Label>();

    PropertyBinding* Bind(PropertyReference source, PropertyReference target,
                          BindingDirection direction = BindingDirection::SourceUpdatesTarget) {
        auto* binding = part.Add<PropertyBinding>();
        binding->source = source;
        binding->target = target;
        binding->direction = direction;
        FrameLoop::Run(0.01f);
        return binding;
    }
};
} // namespace

TEST_F(PropertyBindingTest, ValuesFollowEachOther) {
    Bind({slider, "_value"}, {picture, "_fill"}, BindingDirection::BiDirectional);
    Bind({slider, "_value"}, {label, "_text"})->update = UpdateCondition::OnLateFrame;
    slider->SetValue(0.5f);
    FrameLoop::Run(0.01f);
    EXPECT_EQ(picture->Fill(), 0.5f);
    EXPECT_EQ(label->Text(), "0.5");
    picture->SetFill(0.25f);
    FrameLoop::Run(0.01f);
    EXPECT_EQ(slider->Value(), 0.25f);
    EXPECT_EQ(label->Text(), "0.25");
    label->SetText("changed by something else");
    FrameLoop::Run(0.01f);
    EXPECT_EQ(label->Text(), "0.25");
}

TEST_F(PropertyBindingTest, CallsTakeAValueAlong) {
    EventDelegate call(picture, "SetFill");
    call.parameters = {{slider, "_value"}};
    for (float value : {0.25f, 0.75f}) {
        slider->SetValue(value);
        call.Execute();
        EXPECT_EQ(picture->Fill(), value);
    }
    LogCapture log;
    call.parameters = {{label, "_text"}};
    call.Execute();
    EXPECT_TRUE(log.Contains("Error calling Picture.SetFill")) << log.Text();
}

TEST_F(PropertyBindingTest, ConvertsBetweenTextsAndNumbers) {
    LogCapture log;
    auto* canvas = Object::Create("Screen")->Add<Canvas>();
    PropertyReference order{canvas, "_order"};
    const struct {
        const char* value;
        int order;
    } cases[] = {{"\"42\"", 42}, {"2.5", 2}, {"3.5", 4}, {"\"7\"", 7}};
    for (auto [value, expected] : cases) {
        EXPECT_TRUE(order.Set(value)) << value;
        EXPECT_EQ(canvas->Order(), expected) << value;
    }
    EXPECT_EQ(log.Text(), "");
    for (const char* refused : {"\"4x\"", "true", "\"\"", "[1]"}) EXPECT_FALSE(order.Set(refused)) << refused;
    EXPECT_EQ(canvas->Order(), 7);
    EXPECT_TRUE(log.Contains("Unable to convert \"4x\" to Canvas._order"));
    EXPECT_EQ((PropertyReference{label, "nothing"}.Get()), "");
    EXPECT_FALSE((PropertyReference{label, "nothing"}.Set("1")));
}
