#include "guide/AchievementManager.h"
#include "appearance/SkinManager.h"
#include "combat/Attachments.h"
#include "combat/Weapon.h"
#include "core/GameInfo.h"
#include "creatures/Bird.h"
#include "creatures/KillScoreCalculator.h"
#include "creatures/bosses/BossDeath.h"
#include "economy/casino/RouletteSpin.h"
#include "engine/core/Format.h"
#include "engine/storage/Preferences.h"
#include "hud/PlayerUI.h"
#include "items/ItemSkin.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"
#include "texts/LocalizationManager.h"

using enum Achievement;

static constexpr float BigBonus = 5;
static constexpr int WeakBlow = 4; // no gun does so little
static constexpr float Burnt = 1.5f;
static constexpr int Fortune = 99999;
static constexpr float FlyingHeight = 10; // metres

static const std::string& KeyOf(Achievement achievement) {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> all;
        for (int i = 0; i <= static_cast<int>(A28_Boss5MeleeKill); i++)
            all.push_back("Achievement." + EnumName(i, EnumNames(None)));
        return all;
    }();
    return keys[static_cast<size_t>(achievement)];
}

bool AchievementManager::HasAchievement(Achievement achievement) {
    return achievement != None && Preferences::GetInt(KeyOf(achievement)) != 0;
}

void AchievementManager::UnlockAchievement(Achievement achievement) {
    if (achievement == None || HasAchievement(achievement)) return;
    Preferences::SetInt(KeyOf(achievement), 1);
    Preferences::Save();
    std::string news =
        Format(LocalizationManager::Text("AchievementEarned"), LocalizationManager::Text(KeyOf(achievement)));
    if (achievement == A27_Speedrunner || SkinManager::BringsClothes(achievement))
        news += LocalizationManager::Text("NewClothes");
    PlayerUI::ShowToast(news);
}

void AchievementManager::ToggleAllAchievements(bool unlocked) {
    for (int i = 1; i <= static_cast<int>(A28_Boss5MeleeKill); i++)
        Preferences::SetInt(KeyOf(static_cast<Achievement>(i)), unlocked);
    Preferences::Save();
}

// ---- Kills

void AchievementManager::CheckKillAchievements(const Creature& creature, int damage,
                                               const std::vector<Bonus>& bonuses) {
    UnlockAchievement(A01_FirstCreature);
    if (creature.IsDrip()) UnlockAchievement(A05_DripCreature);
    if (KillScoreCalculator::GetMultiplier(bonuses) >= BigBonus) UnlockAchievement(A11_KillscoreMultiplier);
    auto* death = creature.Get<BossDeath>();
    if (death && death->IsFinalBoss() && damage <= WeakBlow) UnlockAchievement(A28_Boss5MeleeKill);
}

void AchievementManager::CheckAllCreaturesAchievement() {
    if (GameInfo::HasKilledAllCreatures(false)) UnlockAchievement(A16_AllCreatures);
    if (GameInfo::HasKilledAllCreatures(true)) UnlockAchievement(A23_AllDripCreatures);
}

// ---- Things

void AchievementManager::CheckPickedUpBySeagullAchievement(const Bird* bird, const Item& pickedUp) {
    auto* body = pickedUp.Get<DeadPlayer>();
    if (bird && body && body->Player() && body->Player()->IsOwner()) UnlockAchievement(A02_Seagull);
}

void AchievementManager::CheckEatingAchievements(const Item& item) {
    auto* creature = item.Get<Creature>();
    if (!creature) return;
    if (item.Cookness() >= Burnt) UnlockAchievement(A09_BurntCreature);
    if (creature->BossType() == BossType::Mini) UnlockAchievement(A10_EatMiniBoss);
}

void AchievementManager::CheckSellWorthAchievement(const Item& item) {
    if (item.TotalWorth() > Fortune) UnlockAchievement(A15_SellWorth);
}

void AchievementManager::CheckAttachmentsAchievement(const Weapon& weapon) {
    if (weapon.IsHeldHere()) UnlockAchievement(A19_AllAttachments);
}

// ---- The boat

void AchievementManager::CheckFlyingBoatAchievement(float yPos) {
    if (yPos >= FlyingHeight) UnlockAchievement(A06_FlyingBoat);
}

void AchievementManager::CheckBoatUpgradeAchievement(uint8_t motor) {
    if (motor >= 1) UnlockAchievement(A07_BoatUpgrade);
    if (motor >= 2) UnlockAchievement(A24_MaxBoat);
}

// ---- The casino

void AchievementManager::CheckRouletteAchievement(BetColor color) {
    if (color == BetColor::Green) UnlockAchievement(A17_Roulette);
}

void AchievementManager::CheckSlotMachineAchievement(Rarity unlockedSkin) {
    if (unlockedSkin == Rarity::Legendary) UnlockAchievement(A18_LegendarySkin);
}
