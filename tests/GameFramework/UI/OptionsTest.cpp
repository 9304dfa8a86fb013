#include "GameFramework/UI/CommonOptionItemLite.h"
#include "GameFramework/UI/CommonOptionsLite.h"
#include "GameFramework/UI/UIUtils.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include <gmock/gmock.h>

using namespace GameFramework;

namespace {
struct OptionsTest : testing::Test {
    World world;
    Object& screen = Object::Create("Screen")->Add<Canvas>()->object;

    Object& MakeRow() {
        screen.SetActive(false);
        auto* row = screen.Add<CommonOptionsLite>();
        auto field = [&](const char* name) { return row->GetType().FindField(name); };
        *field("m_OptionRoot")->As<Ref<Object>>(static_cast<Component*>(row)) =
            Object::Create("Options", &screen);
        Instantiate(Assets::Load<Template>("Screens/Option"), screen.Find("Options"))
            ->SetName("From the start");
        *field("m_OptionObj")->As<Template*>(static_cast<Component*>(row)) =
            Assets::Load<Template>("Screens/Option");
        screen.SetActive(true);
        return screen;
    }
};
} // namespace

TEST_F(OptionsTest, OneIsAlwaysSelected) {
    auto& row = *MakeRow().Get<CommonOptionsLite>();
    std::vector<int> selected;
    row.onSelected.Add(&row, [&](int id) { selected.push_back(id); });
    std::string customized;
    row.SetOptions({{5, "床"}, {7, "沙发"}, {9, "柜子"}}, 7,
                   [&](auto& item, const auto& option) { customized += item.object.Name() + option.text; });
    auto options = screen.Find("Options")->Children();
    EXPECT_EQ(options.size(), 3u);
    EXPECT_THAT(customized, testing::StartsWith("From the start床"));
    auto click = [&](int i) { options[i]->Get<Button>()->Click(); };
    EXPECT_TRUE(options[1]->Find("Selected")->IsActive());
    EXPECT_FALSE(options[1]->Find("Normal")->IsActive());
    click(1);
    click(2);
    EXPECT_FALSE(options[1]->Find("Selected")->IsActive());
    row.SetOptions({{1, "灯"}, {2, "椅子"}}, 8); // no option has the id 8
    EXPECT_FALSE(options[2]->IsActive());
    EXPECT_EQ(options[0]->Find("Selected/Text")->Get<Label>()->Text(), "灯");
    click(1);
    row.SetOptions({});
    EXPECT_THAT(selected, testing::ElementsAre(7, 9, 1, 2));
}

TEST_F(OptionsTest, ButtonsOfAListAreUsedAgainForOtherThings) {
    Object* list = Object::Create("List", &screen);
    auto* plan = Assets::Load<Template>("Screens/Button");
    std::vector<Ref<Button>> buttons;
    std::string heard;
    UIUtils::LoadButtons(plan, *list, buttons, {{"a", [&] { heard += "a"; }}, {"b", [&] { heard += "b"; }}},
                         screen.Get<Canvas>());
    UIUtils::LoadButtons(plan, *list, buttons, {{"c", [&] { heard += "c"; }}}, screen.Get<Canvas>());
    EXPECT_EQ(list->Children().size(), 2u);
    EXPECT_FALSE(list->Children()[1]->IsActive());
    list->Find("c")->Get<Button>()->Click();
    EXPECT_EQ(heard, "c");
    UIUtils::LoadButtons(plan, *list, buttons, {}, screen.Get<Canvas>());
    EXPECT_FALSE(list->IsActive());
}
