#include "player/PlayerBuffManager.h"
#include "player/PlayerDying.h"
#include "player/PlayerTest.h"
#include "player/PlayerVitals.h"

struct PlayerBuffTest : PlayerTest {
    static PlayerBuffManager& Buffs() { return *PlayerBuffManager::Instance(); }
    static PlayerVitals& Vitals() { return *Me().Vitals(); }
};

TEST_F(PlayerBuffTest, ANewGrantNeverEndsAnOldOneSooner) {
    Buffs().ApplyBuff(PlayerBuffType::DamageBoost, 100, 2);
    Buffs().ApplyBuff(PlayerBuffType::DamageBoost, 60, 1.5f);
    EXPECT_NEAR(Buffs().GetRemainingSeconds(PlayerBuffType::DamageBoost), 100, 0.1f);
    EXPECT_EQ(Buffs().GetOutgoingDamage(5), 8); // 7.5, rounded to the even number
    EXPECT_EQ(Buffs().GetOutgoingDamage(0), 0);
    Buffs().ApplyBuff(PlayerBuffType::DamageBoost, 0, 0.5f);
    EXPECT_EQ(Buffs().GetOutgoingDamage(10), 10) << "a favour never weakens";
    Buffs().ClearAllBuffs();
    EXPECT_FALSE(Buffs().HasBuff(PlayerBuffType::DamageBoost));
}

TEST_F(PlayerBuffTest, MoreHealthLastsAsLongAsTheFavour) {
    Vitals().TakeDamage(50, {}, true);
    Buffs().ApplyBuff(PlayerBuffType::HealthRegen, 5.5f, 2);
    game.Run(3.1f);
    EXPECT_EQ(Vitals().Health(), 56);
    Buffs().ApplyBuff(PlayerBuffType::MaxHealthBoost, 1, 0.5f);
    Vitals().HealToFullMax();
    EXPECT_EQ(Vitals().Health(), 150);
    game.Run(1.1f);
    EXPECT_EQ(Vitals().Health(), 100);

    Buffs().ApplyBuff(PlayerBuffType::Invincibility, 1, 0);
    Vitals().TakeDamage(1000, {}, true);
    EXPECT_EQ(Vitals().Health(), 100);
}

TEST_F(PlayerBuffTest, WhoGetsUpWhereHeFellIsStrongerForAWhile) {
    Buffs().ApplyBuff(PlayerBuffType::DamageBoost, 100, 2);
    Vitals().TakeDamage(1000, {}, true);
    game.Run(0.3f);
    EXPECT_FALSE(Buffs().HasBuff(PlayerBuffType::DamageBoost)) << "death takes all favours";
    Me().Dying()->RequestInPlaceResurrect(true);
    game.Run(0.3f);
    EXPECT_FALSE(Me().Dying()->IsDead());
    EXPECT_EQ(Vitals().Health(), 150);
}
