#include "platform/GameSceneManager.h"
#include "engine/scene/Template.h"
#include "platform/MapSelectProgress.h"

FIELDS(GameSceneManager, GameScene, GameScene_2)

void GameSceneManager::OnStart() {
    GameSessionContext::ApplyPendingPlayMapAsActiveLevel();
    bool isSecond = MapSelectProgress::PendingPlayMapId == 2 && GameScene_2;
    Template* map = isSecond ? GameScene_2 : GameScene;
    if (map) Instantiate(map, Vec3(), Quat())->SetLocalScale(Vec3::One);
}
