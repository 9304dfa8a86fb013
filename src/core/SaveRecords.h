#pragma once
#include "core/Difficulty.h"
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"
#include <algorithm>

// The contents of the game's save files. The fields have the same names as in the files; a field that a file lacks
// keeps its default from here.

struct SavedVector {
    RECORD(SavedVector)
    SavedVector() = default;
    SavedVector(Vec3 v) : x(v.x), y(v.y), z(v.z) {}
    operator Vec3() const { return {x, y, z}; }

    float x = 0, y = 0, z = 0;
};

// Places in the lists of data files change when somebody adds something. So saves also name what a place stood for, and
// this finds its present place. Older files have only the number.
template<class List, class NameOf>
uint8_t FindSaved(const List& list, const std::string& name, uint8_t number, NameOf nameOf) {
    if (name.empty()) return number;
    auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& entry) { return nameOf(entry) == name; });
    return found == list.end() ? number : static_cast<uint8_t>(found - list.begin());
}

// An item in a hand or an inventory slot.
struct SavedItem {
    RECORD(SavedItem)
    bool Exists = false;
    uint8_t InventorySlot = 0;
    uint8_t ItemID = 0;
    float Cookness = 0;
    float BettingMultiplier = 0;
    float Weight = 0; // of a creature, relative to the standard weight of its kind
    float KillScoreMultiplier = 0;
    bool IsDripCreature = false;
    bool FellFromDeadPlayer = false;
    uint8_t SkinIndex = 0;
    uint8_t Sharpness = 0;
    uint8_t Sight = 0, BarrelAttachment = 0, AmmoType = 0;
    bool ExtendedMag = false, LaserSight = false;
    std::string SkinName, SightName, BarrelName; // see FindSaved
};

// An item that a player left lying somewhere, so that it is still there when the world is played again.
struct SavedLyingItem {
    RECORD(SavedLyingItem)
    SavedItem Item;
    SavedVector Position, Rotation; // Euler angles
    bool OnBoat = false;            // both are in the boat's space
};

// How many of each bait a player has, by the bait's name. In files, a list of numbers.
struct SavedBaits : std::map<std::string, int> {
    static const std::vector<std::string> Order; // of the numbers; new baits go to its end
    bool IsEmpty() const;
};

template<> struct ValueTraits<SavedBaits> {
    static bool Read(SavedBaits& value, const Json& json, ReadContext& context);
    static void Write(const SavedBaits& value, JsonWriter& writer);
};

struct SavedPlayer {
    RECORD(SavedPlayer)
    uint64_t SteamID = 0;
    int Health = 100, Fullness = 100;
    SavedItem HeldItem;
    std::vector<SavedItem> InventoryItems; // one for each slot in use
    uint8_t ExtraSlots = 0;
    bool HasFinishedTutorial = false;
    SavedBaits OwnedBaits;
    std::string CurBait; // the name of the bait that the player has selected; empty for none
    // Hash of the secret that the player showed at the first visit. A player who comes with another secret gets a new
    // record.
    std::string SecretHash;

    bool HasNothing() const; // that would be missed at the next visit
};

// What an islander has been given, and whether the reward still waits to be taken. Saved so that a player who leaves
// the world loses neither.
struct SavedQuest {
    RECORD(SavedQuest)
    uint8_t Npc = 0;
    uint8_t Index = 0; // in older files, which don't name the quest: its place among those of the islander
    uint8_t Delivered = 0;
    bool IsRewardWaiting = false;
    std::string Quest; // "Quests/Beer"
};

// A world: Saves/NAME.txt.
struct ServerSaveObject {
    RECORD(ServerSaveObject)
    std::string Name;
    std::string Id;   // guests recognise the world by this id, even after it was renamed
    std::string Key;  // only the world's host knows this secret; see ServerSettings::WorldKey
    std::string Mode; // empty for a world of the story
    bool HasRivalPosition = false;
    SavedVector RivalPosition; // where the host's player stood
    float RivalYaw = 0;        // degrees; the direction in which that player looked
    int64_t LastSave = 0;      // in steps of 100 ns since the year 1, UTC
    float Playtime = 0;        // seconds
    uint8_t SpawnedIsland = 0, MaxIsland = 2;
    int Money = 2;
    bool UnlockedGrill = false;
    bool UseSteam = false, IsPublic = false;
    bool UnlockedBoat = false, UnlockedBoatRadar = false;
    uint8_t MotorIndex = 0, BoatSkin = 0;
    std::string BoatSkinName; // see FindSaved
    bool FinalBossKilled = false, HasFinishedGame = false;
    ::Difficulty Difficulty = ::Difficulty::Default;
    bool FriendlyFire = true;
    std::vector<SavedQuest> Quests;
    std::vector<uint8_t> Helped; // islanders who have given somebody a reward
    std::vector<SavedPlayer> Players;
    std::vector<SavedLyingItem> LyingItems; // on all islands and on the boat
    // Items that exist only once on an island and were taken, like "Island3/Frisbee". Without this list such an item
    // would appear twice, because LyingItems saves the one that was taken.
    std::vector<std::string> Finds;

    bool HasFound(const std::string& find) const;
    const SavedPlayer* FindPlayer(uint64_t steamID) const;
    // Returns the player's record for writing, and adds one if there is none.
    SavedPlayer& PlayerRecord(uint64_t steamID);
};

struct SavedItemSkin {
    RECORD(SavedItemSkin)
    uint8_t ID = 0;
    std::vector<uint8_t> SkinsUnlocked;
    std::vector<std::string> Names; // of these skins; see FindSaved
};

struct SavedCreature {
    RECORD(SavedCreature)
    uint8_t ID = 0;
    bool BeenKilled = false, KilledDrip = false;
};

// In older files two of the fields have other names.
template<> struct ValueTraits<SavedCreature> {
    static bool Read(SavedCreature& value, const Json& json, ReadContext& context);
    static void Write(const SavedCreature& value, JsonWriter& writer);
};

// What the player keeps in every world: Saves/local.txt.
struct LocalSaveObject {
    RECORD(LocalSaveObject)
    SavedVector LocalSkinColor;
    SavedVector LocalHatColor, LocalHatColor2, LocalHatColor3;
    SavedVector LocalOutfitColor, LocalOutfitColor2, LocalOutfitColor3;
    SavedVector LocalAccessoryColor, LocalAccessoryColor2, LocalAccessoryColor3;
    uint8_t LocalHatIndex = 0, LocalOutfitIndex = 0, LocalAccessoryIndex = 0;
    std::string LocalHatName, LocalOutfitName, LocalAccessoryName; // see FindSaved
    bool IsBean = false;
    bool InvertXInput = false, InvertYInput = false;
    std::vector<SavedItemSkin> UnlockedItemSkins, LotteryUnlockedItemSkins;
    std::vector<uint8_t> UnlockedBoatSkins;
    std::vector<std::string> UnlockedBoatSkinNames; // see FindSaved
    std::vector<SavedCreature> CreaturesToList;     // for the file; in memory: Creatures
    std::map<uint8_t, SavedCreature> Creatures;
    std::vector<bool> SeenHats, SeenOutfits, SeenAccesories;
    std::vector<std::string> SeenClothes; // the names of the same clothes; older files have none
    int SavedLanguage = 2;
};
