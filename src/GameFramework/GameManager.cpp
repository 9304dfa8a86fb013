#include "GameFramework/GameManager.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"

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
}

void GameManager::StartGame() {
    Preferences::SetInt(PlayedCountKey, ++_playedCount);
    Preferences::Save();
}

} // namespace GameFramework
