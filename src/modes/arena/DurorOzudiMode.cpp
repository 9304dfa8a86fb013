#include "modes/arena/DurorOzudiMode.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/UIManager.h"
#include "core/ConnectionManager.h"
#include "core/GameRules.h"
#include "core/SaveManager.h"
#include "core/SaveSystem.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/storage/DataFolder.h"
#include "frontend/MainMenuManager.h"
#include "modes/arena/RivalMatchmakingView.h"
#include "player/PlayerBuffManager.h"
#include "texts/LocalizationManager.h"

void DurorOzudiMode::Enter() {
    if (!MainMenuManager::MayLeaveMenu()) return;
    Entering = true;
    GameFramework::UIManager::Open<RivalMatchmakingView>();
}

// All players have the same chances, and there is no world to save.
static constexpr GameRules Rules{.Scene = DurorOzudiMode::SceneName,
                                 .Hunger = false,
                                 .Buffs = false,
                                 .Revival = false,
                                 .DeathCamOrbits = false,
                                 .Ads = false,
                                 .Guests = false,
                                 .Truce = true}; // nobody can be hurt before the first fight

static ServerSaveObject MakeWorld() {
    ServerSaveObject world;
    world.Name = "DurorOzudi 竞技场";
    world.Mode = DurorOzudiMode::ModeId;
    world.MaxIsland = 1;
    world.Money = 0;
    world.UnlockedBoat = true;
    return world;
}

// On the first visit, the player's profile is copied from the story.
static void SwitchProfile(const std::string& folder) {
    std::string profile, name = "/local.txt";
    if (SaveManager::HasLocalSave()) SaveManager::SaveLocal();
    if (!DataFolder::Exists(folder + name) && DataFolder::Read(*SaveSystem::ProfileFolder + name, profile))
        DataFolder::Write(folder + name, profile);
    SaveSystem::ProfileFolder = folder;
    SaveManager::ReloadLocalForMode();
}

void DurorOzudiMode::BeginSession() {
    if (!std::exchange(*Entering, false)) return; // the player left in the same frame
    try {
        SwitchProfile(SaveDirectory);
    } catch (const std::exception& problem) {
        LogError("The arena has no profile: {0}", problem.what());
        return SecondTipUI::Show(Format(LocalizationManager::Text("ArenaFailed"), problem.what()));
    }
    Active = true;
    GameRules::Current = Rules;
    SaveManager::SelectIndependentSave(MakeWorld());
    SaveManager::OnServerLoaded();
    PlayerBuffManager::Instance()->ClearAllBuffs();
    ConnectionManager::Instance->CreateOfflineLobby();
}

void DurorOzudiMode::ReturnToMenu() {
    Entering = false;
    if (!std::exchange(*Active, false)) return;
    GameRules::Current = GameRules(); // also needed if the session couldn't begin
    PlayerBuffManager::Instance()->ClearAllBuffs();
    SaveSystem::ProfileFolder = SaveSystem::StoryFolder;
    SaveManager::ReloadLocalForMode();
}
