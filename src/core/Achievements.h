#pragma once
#include "engine/data/Value.h"

// The device stores achievements under these names.
ENUM(Achievement, None, A01_FirstCreature, A02_Seagull, A03_Boss1, A04_Noob, A05_DripCreature, A06_FlyingBoat,
     A07_BoatUpgrade, A08_Boss2, A09_BurntCreature, A10_EatMiniBoss, A11_KillscoreMultiplier, A12_360Noscope,
     A13_Boss3, A14_GrillMaster, A15_SellWorth, A16_AllCreatures, A17_Roulette, A18_LegendarySkin,
     A19_AllAttachments, A20_Boss4, A21_Boss5, A22_SeagullDynamite, A23_AllDripCreatures, A24_MaxBoat,
     A25_FinishGame, A26_FastBoss, A27_Speedrunner, A28_Boss5MeleeKill)

// The achievements that this device's player has earned. They are never lost, and count in every world. Some bring
// clothes: see Clothes.h. guide/AchievementManager.h decides when one is earned.
class Achievements {
public:
    static bool HasAchievement(Achievement achievement);
    static void SetAchievement(Achievement achievement, bool unlocked); // Preferences::Save stores it at once
    static const std::string& KeyOf(Achievement achievement); // also the key of its name in the texts
};
