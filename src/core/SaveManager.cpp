#include "core/SaveManager.h"
#include "GameFramework/Setter.h"
#include "core/SaveSystem.h"
#include "core/Server.h"
#include "economy/casino/SlotPrize.h"
#include "effects/ItemSkin.h"
#include "engine/core/Log.h"
#include "engine/input/WindowEvents.h"
#include "engine/scene/Time.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Preferences.h"
#include <chrono>

FIELDS(SaveManager)

static constexpr int ChineseLanguage = 2;           // the only language there is
static constexpr float PlaytimeWithoutWorld = 3600; // for guests, who don't know the world's playtime

void SaveManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    WindowEvents::OnPause->Add(this, &SaveManager::OnPause);
}

void SaveManager::OnStart() { LoadLocal(); }

// Saves store times in steps of 100 ns, counted from the year 1.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
static constexpr std::chrono::sys_days YearOne = std::chrono::year(1) / 1 / 1;

static int64_t UtcTicks() {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return (std::chrono::duration_cast<Ticks>(now) - YearOne.time_since_epoch()).count();
}

std::tm SaveManager::ToLocalTime(int64_t lastSave) {
    std::time_t time =
        std::chrono::floor<std::chrono::seconds>(Ticks(lastSave) + YearOne.time_since_epoch()).count();
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

// If one part of the game fails, the others are still saved.
template<class Record> static void Collect(const Event<Record&>& sources, Record& save) {
    try {
        sources(save);
    } catch (const std::exception& problem) {
        LogError("Not everything could be saved: {}", problem.what());
    }
}

template<class Record> static Record ReadSave(const Json& json, const std::string& name) {
    Record save;
    ReadContext context(name, false);
    Record::TypeInfo.Read(&save, json, context);
    return save;
}

// ---- Worlds

void SaveManager::LoadAllServers() {
    ServerSaves->clear();
    CurServerSave = std::nullopt;
    for (const SaveSystem::World& world : SaveSystem::LoadAllServers()) {
        auto save = ReadSave<ServerSaveObject>(world.save, world.name);
        save.Name = world.name; // a copied or renamed file is a separate world
        if (save.Mode.empty()) ServerSaves->push_back(std::move(save));
    }
}

void SaveManager::SelectServer(std::string_view name) {
    auto save = std::find_if(ServerSaves->begin(), ServerSaves->end(),
                             [name](const ServerSaveObject& listed) { return listed.Name == name; });
    if (save != ServerSaves->end()) CurServerSave = *save;
}

bool SaveManager::CreateServer(const std::string& name, bool useSteam, bool isPublic, Difficulty difficulty) {
    if (!SaveSystem::IsServerName(name)) return false;
    LogInfo("useSteam: {0}, isPublic: {1}", useSteam, isPublic);
    ServerSaveObject save;
    save.Name = name;
    save.LastSave = UtcTicks();
    save.UseSteam = useSteam;
    save.IsPublic = isPublic;
    save.Difficulty = difficulty;
    ServerSaves->push_back(save);
    CurServerSave = std::move(save);
    StoreServer();
    return true;
}

void SaveManager::StoreServer() {
    if (!CurServerSave) return;
    for (ServerSaveObject& listed : *ServerSaves)
        if (listed.Name == CurServerSave->Name) listed = **CurServerSave;
    SaveSystem::SaveServer(CurServerSave->Name, WriteJson(**CurServerSave));
}

void SaveManager::DeleteServer() {
    if (CurServerSave) SaveSystem::DeleteServer(CurServerSave->Name);
}

bool SaveManager::NoteWorld() {
    if (!CurServerSave || !Server::Instance || !Server::Instance->IsServer()) return false;
    if (!CurServerSave->Mode.empty()) return false; // only worlds of the story are saved
    Collect(*SaveSource::OnWriteWorld, **CurServerSave);
    return true;
}

void SaveManager::SaveServer(bool autoSave) {
    if (!NoteWorld()) return;
    ServerSaveObject& save = **CurServerSave;
    save.LastSave = UtcTicks();
    save.Playtime = GetTotalPlaytime();
    _timeOfLastLoad = Time::Now();
    std::function<void()> announce;
    if (!autoSave) announce = [save] { OnServerSaved(save); };
    SaveSystem::SaveServer(save.Name, WriteJson(save), std::move(announce));
}

const SavedPlayer* SaveManager::GetSavedPlayer(uint64_t steamID) {
    return CurServerSave ? CurServerSave->FindPlayer(steamID) : nullptr;
}

bool SaveManager::PlayerHasFinishedTutorial(uint64_t steamID) {
    const SavedPlayer* player = GetSavedPlayer(steamID);
    return player ? player->HasFinishedTutorial : !CurServerSave;
}

void SaveManager::OnServerLoaded() { _timeOfLastLoad = Time::Now(); }

float SaveManager::GetTotalPlaytime() {
    if (!CurServerSave) return PlaytimeWithoutWorld;
    return CurServerSave->Playtime + static_cast<float>(Time::Now() - _timeOfLastLoad);
}

// ---- Profile

static void Add(std::vector<uint8_t>& skins, uint8_t skinIndex) {
    if (std::find(skins.begin(), skins.end(), skinIndex) != skins.end()) return;
    skins.push_back(skinIndex);
    std::sort(skins.begin(), skins.end());
}

// Calls `exchange` for the skins of each kind of item that the player has, with their names in the file.
static void ForEachSkinList(LocalSaveObject& save, void (*exchange)(const SkinPreset&, std::vector<uint8_t>&,
                                                                    std::vector<std::string>&)) {
    auto visit = [&](uint8_t itemID, std::vector<uint8_t>& skins, std::vector<std::string>& names) {
        if (const SkinPreset* preset = SlotPrize::SkinsOf(itemID)) exchange(*preset, skins, names);
    };
    for (auto* items : {&save.UnlockedItemSkins, &save.LotteryUnlockedItemSkins})
        for (SavedItemSkin& item : *items) visit(item.ID, item.SkinsUnlocked, item.Names);
    visit(SaveManager::BoatAsItem, save.UnlockedBoatSkins, save.UnlockedBoatSkinNames);
}

static void FindSkins(const SkinPreset& preset, std::vector<uint8_t>& skins,
                      std::vector<std::string>& names) {
    names.resize(skins.size());
    std::vector<uint8_t> found;
    for (size_t i = 0; i < skins.size(); i++)
        Add(found, FindSaved(preset.Skins(), names[i], skins[i], &NameOfSkin));
    skins = std::move(found);
}

static void NameSkins(const SkinPreset& preset, std::vector<uint8_t>& skins,
                      std::vector<std::string>& names) {
    names.clear();
    for (uint8_t skin : skins) names.push_back(preset.NameOf(skin));
}

void SaveManager::LoadLocal() {
    Json json;
    if (!SaveSystem::LoadLocal(json)) {
        _curLocalSave = LocalSaveObject();
        return;
    }
    auto save = ReadSave<LocalSaveObject>(json, "local");
    ForEachSkinList(save, &FindSkins);
    for (const SavedCreature& creature : save.CreaturesToList) save.Creatures[creature.ID] = creature;
    if (std::exchange(save.SavedLanguage, ChineseLanguage) != ChineseLanguage)
        SaveSystem::SaveLocal(WriteJson(save));
    _curLocalSave = std::move(save);
    SaveSource::OnProfileLoaded(**_curLocalSave);
}

void SaveManager::ReloadLocalForMode() {
    if (_instance) LoadLocal();
}

void SaveManager::SaveLocal() {
    if (!HasLocalSave()) {
        LogError("Could not save local data because it has not been initialized.");
        return;
    }
    LocalSaveObject& save = **_curLocalSave;
    Collect(*SaveSource::OnWriteProfile, save);
    save.CreaturesToList.clear();
    for (const auto& [id, creature] : save.Creatures) save.CreaturesToList.push_back(creature);
    ForEachSkinList(save, &NameSkins);
    SaveSystem::SaveLocal(WriteJson(save));
}

// A phone may end an app in the background without telling it.
void SaveManager::OnPause(bool isInBackground) {
    if (!isInBackground) return;
    SaveServer(true);
    if (HasLocalSave()) SaveLocal();
    Preferences::Save();
    DataFolder::Flush();
}

bool SaveManager::OnQuit() {
    static Static<bool> isWarned;
    SaveSystem::StoreRefusedSave();
    SaveServer(false);
    if (HasLocalSave()) SaveLocal();
    DataFolder::Flush();
    return !SaveSystem::HasRefusedSave() || std::exchange(*isWarned, true);
}

// ---- Skins

static std::vector<uint8_t>& SkinsOf(std::vector<SavedItemSkin>& items, uint8_t itemID) {
    for (SavedItemSkin& item : items)
        if (item.ID == itemID) return item.SkinsUnlocked;
    return items.emplace_back(SavedItemSkin{itemID, {}}).SkinsUnlocked;
}

static std::vector<uint8_t> WithDefault(const std::vector<SavedItemSkin>& items, uint8_t itemID) {
    std::vector<uint8_t> skins{0};
    for (const SavedItemSkin& item : items)
        if (item.ID == itemID)
            for (uint8_t skin : item.SkinsUnlocked) Add(skins, skin);
    return skins;
}

void SaveManager::UnlockSkin(uint8_t itemID, uint8_t skinIndex) {
    if (!HasLocalSave()) {
        LogInfo("local save is null, returning");
        return;
    }
    Add(itemID == BoatAsItem ? _curLocalSave->UnlockedBoatSkins
                             : SkinsOf(_curLocalSave->UnlockedItemSkins, itemID),
        skinIndex);
    OnSkinsChanged();
}

void SaveManager::UnlockLotterySkin(uint8_t itemID, uint8_t skinIndex) {
    UnlockSkin(itemID, skinIndex);
    if (HasLocalSave() && skinIndex != 0 && itemID != BoatAsItem)
        Add(SkinsOf(_curLocalSave->LotteryUnlockedItemSkins, itemID), skinIndex);
}

std::vector<uint8_t> SaveManager::GetUnlockedItemSkins(uint8_t itemID) {
    if (!HasLocalSave()) return {0};
    if (itemID == BoatAsItem) {
        std::vector<uint8_t> skins = _curLocalSave->UnlockedBoatSkins;
        Add(skins, 0);
        return skins;
    }
    return WithDefault(_curLocalSave->UnlockedItemSkins, itemID);
}

std::vector<uint8_t> SaveManager::GetLotteryUnlockedItemSkins(uint8_t itemID) {
    if (!HasLocalSave()) return {0};
    return WithDefault(_curLocalSave->LotteryUnlockedItemSkins, itemID);
}

bool SaveManager::HasSkin(uint8_t itemID) {
    if (!HasLocalSave()) return false;
    if (itemID == BoatAsItem) return !_curLocalSave->UnlockedBoatSkins.empty();
    const auto& items = _curLocalSave->UnlockedItemSkins;
    return std::any_of(items.begin(), items.end(), [itemID](const auto& item) { return item.ID == itemID; });
}

uint8_t SaveManager::GetSkin(uint8_t itemID, uint8_t curSkin, bool right) {
    if (!HasLocalSave()) return 0;
    auto skins = GetUnlockedItemSkins(itemID);
    auto next = std::upper_bound(skins.begin(), skins.end(), curSkin);
    if (right) return next == skins.end() ? 0 : *next;
    auto present = std::lower_bound(skins.begin(), skins.end(), curSkin);
    return present == skins.begin() ? skins.back() : *(present - 1);
}

void SaveManager::LockAllSkins() {
    if (!HasLocalSave()) return;
    _curLocalSave->UnlockedItemSkins.clear();
    _curLocalSave->LotteryUnlockedItemSkins.clear();
    _curLocalSave->UnlockedBoatSkins.clear();
    OnSkinsChanged();
}

// ---- Creatures

bool SaveManager::IsNewFish(uint8_t id, bool to, bool drip) {
    if (!HasLocalSave()) return false;
    auto& creatures = _curLocalSave->Creatures;
    auto known = creatures.find(id);
    if (!to) {
        if (known != creatures.end()) creatures.erase(known);
        return false;
    }
    if (known == creatures.end()) {
        creatures[id] = {id, true, drip};
        return true;
    }
    return drip && !std::exchange(known->second.KilledDrip, true);
}

bool SaveManager::HasKilledCreature(uint8_t id, bool dripVersion) {
    SavedCreature creature = GetSavedCreature(id);
    return dripVersion ? creature.KilledDrip : creature.BeenKilled;
}

SavedCreature SaveManager::GetSavedCreature(uint8_t id) {
    if (!HasLocalSave()) {
        LogInfo("no local save set");
        return {id};
    }
    auto known = _curLocalSave->Creatures.find(id);
    return known == _curLocalSave->Creatures.end() ? SavedCreature{id} : known->second;
}

void SaveManager::ToggleInvertedMouse(bool xInput) {
    if (!HasLocalSave()) return;
    bool& inverted = xInput ? _curLocalSave->InvertXInput : _curLocalSave->InvertYInput;
    inverted = !inverted;
}
