#include "engine/ui/Picture.h"
#include "hud/CloseItemsUI.h"
#include "hud/HudCanvases.h"
#include "items/ItemTest.h"

struct CloseItemsTest : ItemTest {
    // The visible dots; true for each red one.
    std::vector<bool> Dots() {
        host.Run(0.2f);
        std::vector<bool> areRed;
        for (const Object* part : HudCanvases::Main()->Parent()->Find("Effects")->Children()) {
            if (part->Name() != "Item dot(Clone)") continue;
            Color color = part->Get<Graphic>()->GetColor();
            if (color.a > 0) areRed.push_back(color.g < 0.5f);
        }
        return areRed;
    }
};

TEST_F(CloseItemsTest, ThingsComeBeforeAnimalsAndNobodyHoldsThem) {
    host.Enter();
    Vec3 ahead = Me(host).CurPlayerRot().Forward(), before = Me(host).Position() + ahead * 3;
    EXPECT_EQ(Dots().size(), 0u);
    uint32_t rod = Spawn("castrod", before + ahead * 9);
    for (int i = 0; i < 6; i++) Spawn("crab", before + ahead * static_cast<float>(i));
    Spawn("stone", Me(host).Position() - ahead * 3);
    EXPECT_EQ(Dots(), std::vector<bool>({false, true, true, true})) << "one is behind";
    Take(host, rod);
    host.Enter();
    EXPECT_EQ(Dots(), std::vector<bool>({true, true, true, true}));
    CloseItemsUI::ToggleItemDots(false);
    EXPECT_EQ(Dots().size(), 0u);
}
