#include "platform/GameManager.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "platform/AnalyticsManager.h"
#include "platform/GameDataStatic.h"

namespace GameFramework {

FIELDS(GameManager)

static constexpr const char* PlayedCountKey = "playedCount";

void GameManager::OnCreate() {
    if (Instance) {
        Destroy(&object);
        return;
    }
    Instance = this;
    Scenes::Persist(&object);
    _playedCount = Preferences::GetInt(PlayedCountKey);
    GameDataStatic::Init();
    UIManager::Instance(); // creates it now, so that the first window opens quickly
    AnalyticsManager::SendEventInternal("game_start_scene");
}

void GameManager::StartGame() {
    Preferences::SetInt(PlayedCountKey, ++_playedCount);
    Preferences::Save();
}

} // namespace GameFramework
