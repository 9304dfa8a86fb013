#pragma once
#include <string>
#include <string_view>

// The texts that the game shows, from data/Texts. There is one language, simplified Chinese.
//     SecondTipUI::Show(LocalizationManager::Text("EntryFailed"));
class LocalizationManager {
public:
    static constexpr int CurLanguage = 2;         // the number that profiles store for it
    static constexpr bool IsAsianLanguage = true; // no spaces between numbers and units

    // Empty if there is no such text; then the log says so.
    static const std::string& Text(std::string_view key);
    static bool Has(std::string_view key);
    // For what players do with their hands: the text whose key also ends in "Keys" or "Gamepad" while the player uses
    // these, or else the usual one.
    static const std::string& TextForHands(std::string_view key);
    static std::string Duration(float seconds); // hours, minutes and seconds

// clang-format off
#define TEXT(Key) static const std::string& Key##Localized() { return Text(#Key); }
    // Items and fishing
    TEXT(Drip) TEXT(Damage) TEXT(Sharpness) TEXT(Ammo) TEXT(Attachments)
    // On the screen during play
    TEXT(Worth) TEXT(Cooking) TEXT(QuestItem) TEXT(Creatures) TEXT(DripCreatures)
    // Shops
    TEXT(UnequipItem) TEXT(AlreadyBought) TEXT(CantAttach) TEXT(EquipWeapon) TEXT(EquipMeleeWeapon)
    TEXT(UpgradeSharpness) TEXT(SharpnessDescription) TEXT(MaxedOnIsland) TEXT(UpgradeBullets)
    TEXT(BulletDescription) TEXT(ExtraInventorySlot)
    // Casino
    TEXT(Black) TEXT(Red) TEXT(Green) TEXT(PlaceItems) TEXT(YouLost) TEXT(BetOn) TEXT(IsRolling) TEXT(Prizes)
    TEXT(Boat)
    // Islanders and boats
    TEXT(Talk) TEXT(Take) TEXT(Lighter) TEXT(UsbForIsland) TEXT(BoatKeys) TEXT(Drive) TEXT(CantDrive)
    TEXT(NoKeys) TEXT(GetBack)
    // Creatures
    TEXT(Weight) TEXT(Kilogram) TEXT(EndangeredSpecies) TEXT(Killscore) TEXT(Killed)
    // What makes a kill worth more
    TEXT(ThreeSixty) TEXT(NoScope) TEXT(QuickScope) TEXT(Longshot) TEXT(Headshot) TEXT(Dogfight) TEXT(Aerial)
    TEXT(FlyFishing) TEXT(NoobKill) TEXT(OneShotOneKill) TEXT(DoubleKill) TEXT(TripleKill) TEXT(QuadraKill)
    TEXT(PentaKill) TEXT(Multikill) TEXT(Finally) TEXT(Endangered) TEXT(Killsteal) TEXT(PointBlank)
    TEXT(Overkill) TEXT(LastBullet) TEXT(Impressive) TEXT(Melee) TEXT(Explosion)
    // Keys and sticks
    TEXT(Up) TEXT(Left) TEXT(Right) TEXT(Down) TEXT(Negative) TEXT(Positive) TEXT(ScrollDown) TEXT(ScrollUp)
    TEXT(Scroll) TEXT(WaitingForInput) TEXT(Binding)
    // General
    TEXT(Hours) TEXT(Minutes) TEXT(Seconds) TEXT(Saved) TEXT(EnterText) TEXT(Close)
#undef TEXT
    // clang-format on
};
