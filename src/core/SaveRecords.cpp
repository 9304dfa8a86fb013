#include "core/SaveRecords.h"

FIELDS(SavedVector, x, y, z)
FIELDS(SavedItem, Exists, InventorySlot, ItemID, Cookness, BettingMultiplier, Weight, KillScoreMultiplier,
       IsDripCreature, SkinIndex, Sharpness, Sight, BarrelAttachment, AmmoType, ExtendedMag, LaserSight)
FIELDS(SavedLyingItem, Item, Position, Rotation)
FIELDS(SavedPlayer, SteamID, Health, Fullness, HeldItem, InventoryItems, ExtraSlots, HasFinishedTutorial,
       OwnedBaits)
FIELDS(ServerSaveObject, Name, Mode, HasRivalPosition, RivalPosition, RivalYaw, LastSave, Playtime,
       SpawnedIsland, MaxIsland, Money, UnlockedGrill, UseSteam, IsPublic, UnlockedBoat, UnlockedBoatRadar,
       MotorIndex, BoatSkin, FinalBossKilled, HasFinishedGame, Difficulty, Players, LyingItems)
FIELDS(SavedItemSkin, ID, SkinsUnlocked)
FIELDS(SavedCreature, ID, BeenKilled, KilledDrip)
FIELDS(LocalSaveObject, LocalSkinColor, LocalHatColor, LocalHatColor2, LocalHatColor3, LocalOutfitColor,
       LocalOutfitColor2, LocalOutfitColor3, LocalAccessoryColor, LocalAccessoryColor2, LocalAccessoryColor3,
       LocalHatIndex, LocalOutfitIndex, LocalAccessoryIndex, IsBean, InvertXInput, InvertYInput,
       UnlockedItemSkins, LotteryUnlockedItemSkins, UnlockedBoatSkins, CreaturesToList, SeenHats, SeenOutfits,
       SeenAccesories, SavedLanguage)

static auto Find(auto& players, uint64_t steamID) {
    return std::find_if(players.begin(), players.end(),
                        [steamID](const SavedPlayer& player) { return player.SteamID == steamID; });
}

const SavedPlayer* ServerSaveObject::FindPlayer(uint64_t steamID) const {
    auto player = Find(Players, steamID);
    return player == Players.end() ? nullptr : &*player;
}

SavedPlayer& ServerSaveObject::PlayerRecord(uint64_t steamID) {
    auto player = Find(Players, steamID);
    if (player != Players.end()) return *player;
    SavedPlayer& added = Players.emplace_back();
    added.SteamID = steamID;
    return added;
}

bool ValueTraits<SavedCreature>::Read(SavedCreature& value, const Json& json, ReadContext& context) {
    value.BeenKilled = json["BeenCaught"].Bool();
    value.KilledDrip = json["CaughtShiny"].Bool();
    return SavedCreature::TypeInfo.Read(&value, json, context);
}
void ValueTraits<SavedCreature>::Write(const SavedCreature& value, JsonWriter& writer) {
    SavedCreature::TypeInfo.Write(&value, writer);
}
