#pragma once
#include "core/SaveSource.h"
#include "engine/scene/Component.h"
#include <ctime>
#include <optional>

// What the game remembers: the player's profile, and the worlds, which belong to their hosts. It keeps the records and
// decides when they are written; what is in them comes from the parts of the game (SaveSource.h). Stands in the scene
// "Game".
class SaveManager : public Component {
    COMPONENT(SaveManager, Component)
public:
    // ---- Worlds
    static inline Static<std::vector<ServerSaveObject>> ServerSaves; // of the story, as last listed
    static inline Static<Event<>> OnServersListed;
    // The world that is played or chosen, if any.
    static inline Static<std::optional<ServerSaveObject>> CurServerSave;

    static void LoadAllServers(); // lists them anew; none is chosen then
    static void SelectServer(std::string_view name);
    // Plays a world that isn't in the list.
    static void SelectIndependentSave(ServerSaveObject save) { CurServerSave = std::move(save); }
    // Stores a new world and chooses it. False, and nothing happens, when no world can have that name.
    static bool CreateServer(const std::string& name, bool useSteam, bool isPublic, Difficulty difficulty);
    static void StoreServer();  // the chosen one's record, as the menu has changed it
    static void DeleteServer(); // the chosen one's file
    // The world as it is now, on its host. A save that the player asked for is announced once it is stored.
    static void SaveServer(bool autoSave);
    static inline Static<Event<const ServerSaveObject&>> OnServerSaved;

    static const SavedPlayer* GetSavedPlayer(uint64_t steamID); // none when new in this world
    static bool PlayerHasFinishedTutorial(uint64_t steamID);
    static bool PlayerHasJoinedPreviously(uint64_t steamID) {
        return !CurServerSave || GetSavedPlayer(steamID);
    }

    static void OnServerLoaded(); // play begins
    static float GetTotalPlaytime();
    static std::time_t ToTime(int64_t lastSave);

    // ---- Profile
    static bool HasLocalSave() { return static_cast<bool>(_curLocalSave); }
    static void SaveLocal();
    static void ReloadLocalForMode();

    // Skins are numbered within their item's kind, 0 being the look that everybody has.
    static constexpr uint8_t BoatAsItem = 255;
    static void UnlockSkin(uint8_t itemID, uint8_t skinIndex);
    static void UnlockLotterySkin(uint8_t itemID, uint8_t skinIndex);
    static std::vector<uint8_t> GetUnlockedItemSkins(uint8_t itemID);
    static std::vector<uint8_t> GetLotteryUnlockedItemSkins(uint8_t itemID);
    static bool HasSkin(uint8_t itemID);                                 // besides 0
    static uint8_t GetSkin(uint8_t itemID, uint8_t curSkin, bool right); // the next one, in a circle
    static void LockAllSkins();
    static inline Static<Event<>> OnSkinsChanged; // there are more or fewer of them

    // Notes that a creature was killed, or forgets it. True when that is news.
    static bool IsNewFish(uint8_t id, bool to, bool drip);
    static bool HasKilledCreature(uint8_t id, bool dripVersion);
    static SavedCreature GetSavedCreature(uint8_t id);
    static void ToggleInvertedMouse(bool xInput);

    // Both, before the game ends.
    static void OnQuit();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnPause(bool isInBackground);
    static void LoadLocal();

    static inline Static<Ref<SaveManager>> _instance;
    static inline Static<std::optional<LocalSaveObject>> _curLocalSave;
    static inline Static<double> _timeOfLastLoad{0.0}; // up to then the world's playtime is counted
};
