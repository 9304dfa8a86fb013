#include "creatures/Creature.h"
#include "creatures/KillScoreCalculator.h"
#include "items/ItemTest.h"
#include "player/PlayerSkills.h"
#include "texts/LocalizationManager.h"

struct KillScoreTest : ItemTest {
    // The bonuses' names, the highest one first.
    static std::string Of(const KillScoreCalculator::Bonuses& bonuses) {
        std::string names;
        for (const Bonus& bonus : bonuses) names += (names.empty() ? "" : " ") + bonus.Name;
        return names;
    }
    static std::string Texts(std::initializer_list<const char*> keys) {
        std::string names;
        for (const char* key : keys) names += (names.empty() ? "" : " ") + LocalizationManager::Text(key);
        return names;
    }
};

TEST_F(KillScoreTest, EveryFeatCounts) {
    auto* near = Find(host, Spawn("tuna", {0, Floor + 0.5f, 7}))->Get<Creature>();
    near->RigidbodySync()->Freeze(true, true);
    Vec3 tail = near->object.ToWorld({0, 0, -0.5f}), head = near->object.ToWorld({0, 0, 0.5f});
    int life = near->Hp();

    // The player has never aimed, and shoots from the hip.
    EXPECT_EQ(Of(KillScoreCalculator::GetRangedBonuses(*near, tail, life - 1)), Texts({"NoScope"}));
    PlayerSkills::OnADSChange(true);
    EXPECT_EQ(Of(KillScoreCalculator::GetRangedBonuses(*near, tail, life - 1)), Texts({"QuickScope"}));
    host.Run(1);
    host.Enter();
    EXPECT_EQ(Of(KillScoreCalculator::GetRangedBonuses(*near, tail, life - 1)), Texts({"NoobKill"}));
    EXPECT_EQ(Of(KillScoreCalculator::GetMeleeBonuses(*near)), Texts({"Melee"}));

    // The second kill in a short time: one shot in the head, after ten attacks without a kill.
    PlayerSkills::OnKill(1);
    for (int i = 0; i < 10; i++) PlayerSkills::OnAttack(0.6f);
    auto bonuses = KillScoreCalculator::GetRangedBonuses(*near, head, life);
    EXPECT_EQ(Of(bonuses), Texts({"Headshot", "OneShotOneKill", "Finally", "DoubleKill"}));
    EXPECT_FLOAT_EQ(KillScoreCalculator::GetMultiplier(bonuses), 1.25f * 1.25f * 1.1f * 1.05f);
    EXPECT_EQ(Of(KillScoreCalculator::GetMeleeBonuses(*near)), Texts({"Finally", "DoubleKill", "Melee"}));
    host.Run(3.1f);
    host.Enter();
    EXPECT_EQ(PlayerSkills::Multikill(), 0);
}

TEST_F(KillScoreTest, FiveOfThemAreImpressive) {
    auto* far = Find(host, Place("coelacanth", {0, Floor + 0.5f, 27}))->Get<Creature>();
    auto bonuses =
        KillScoreCalculator::GetRangedBonuses(*far, far->object.ToWorld({0, 0, 0.5f}), far->Hp() + 100);
    EXPECT_EQ(Of(bonuses), Texts({"Impressive", "Longshot", "Endangered", "Headshot", "OneShotOneKill",
                                  "Overkill", "NoScope"}));
}
