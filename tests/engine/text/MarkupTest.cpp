#include "engine/text/Markup.h"
#include <gtest/gtest.h>

TEST(Markup, TakesOnlyTagsItKnows) {
    struct Case {
        std::string_view text, readable;
    } cases[] = {
        {"<b>a</b> <i>b</i><u>c</u>", "a bc"},
        {"<color=#B34D08>a</color><color = #b34d08ff>b</color><color=grey>c", "abc"},
        {"</color></b></i></u></size></material>a", "a"},
        {"a<br>b<size=150%>c<sprite name=\"Xbox A\">", "a\nbc"},
        {"1 < 2, <3, <wave>, <color=nonsense>, <size=-4>, <b",
         "1 < 2, <3, <wave>, <color=nonsense>, <size=-4>, <b"},
        {"<<b>a", "<b>a"},
    };
    for (const Case& c : cases) EXPECT_EQ(StripMarkup(c.text), c.readable);
}

TEST(Markup, LeavesWhatPeopleTypeAsItIs) {
    for (std::string_view name : {"<b>Bob</b>", "<<", "<color=red", "<", "a<b>", "<<b>"}) {
        EXPECT_EQ(StripMarkup("<b>" + EscapeMarkup(name) + "</b>"), name);
    }
}
