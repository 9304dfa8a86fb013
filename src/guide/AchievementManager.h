#pragma once
#include "engine/data/Value.h"
#include <string>
#include <vector>

class Bird;
class Creature;
class Item;
class Weapon;
enum class BetColor : uint8_t;
enum class Rarity : uint8_t;
struct Bonus;

// The names are those under which a device remembers them.
ENUM(Achievement, None, A01_FirstCreature, A02_Seagull, A03_Boss1, A04_Noob, A05_DripCreature, A06_FlyingBoat,
     A07_BoatUpgrade, A08_Boss2, A09_BurntCreature, A10_EatMiniBoss, A11_KillscoreMultiplier, A12_360Noscope,
     A13_Boss3, A14_GrillMaster, A15_SellWorth, A16_AllCreatures, A17_Roulette, A18_LegendarySkin,
     A19_AllAttachments, A20_Boss4, A21_Boss5, A22_SeagullDynamite, A23_AllDripCreatures, A24_MaxBoat,
     A25_FinishGame, A26_FastBoss, A27_Speedrunner, A28_Boss5MeleeKill)

// What a player has done for the first time, on this device and for good, in whatever world it was. Some bring clothes: see
// Clothes.h. Whoever knows of a notable thing tells it here, on the peer whose player did it.
class AchievementManager {
public:
    static bool HasAchievement(Achievement achievement);
    static void UnlockAchievement(Achievement achievement);
    static void ToggleAllAchievements(bool unlocked); // for developers

    // ---- Kills by this peer's player, with that last blow
    static void CheckKillAchievements(const Creature& creature, int damage,
                                      const std::vector<Bonus>& bonuses);
    static void CheckAllCreaturesAchievement(); // after each new one in the journal

    // ---- Things
    static void CheckPickedUpBySeagullAchievement(const Bird* bird, const Item& pickedUp);
    static void CheckEatingAchievements(const Item& item);
    static void CheckSellWorthAchievement(const Item& item);
    static void CheckAttachmentsAchievement(const Weapon& weapon); // that has all of them

    // ---- The boat
    static void CheckFlyingBoatAchievement(float yPos);
    static void CheckBoatUpgradeAchievement(uint8_t motor);

    // ---- Won in the casino
    static void CheckRouletteAchievement(BetColor color);
    static void CheckSlotMachineAchievement(Rarity unlockedSkin);
};
