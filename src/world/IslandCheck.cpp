#include "world/IslandCheck.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "world/FirmGround.h"
#include "world/Island.h"
#include "world/IslandManager.h"
#include "world/IslandSpawner.h"
#include "world/SpawnManager.h"
#include "world/WaterManager.h"

// Metres from the ground to the centre of a standing player, at most.
static constexpr float HighestStand = 1.5f;
static constexpr float BoatDraught = 0.8f;

void IslandCheck::CheckZones() {
    auto zones = Scenes::FindAll<IslandSpawner>(true);
    for (size_t i = 0; i < zones.size(); i++)
        for (size_t j = 0; j < i; j++) {
            int a = zones[i]->IslandIndex(), b = zones[j]->IslandIndex();
            if (a == b) LogError("Two zones lead to island {}", a);
            auto *zoneA = zones[i]->Get<SphereCollider>(), *zoneB = zones[j]->Get<SphereCollider>();
            if (!zoneA || !zoneB) continue;
            float apart = Distance(zoneA->object.Position(), zoneB->object.Position());
            if (apart < zoneA->Radius() + zoneB->Radius())
                LogError("The zones of islands {} and {} overlap", a, b);
        }
}

// The height of the ground below a point; a very low number if there is no ground.
static float GroundBelow(Vec3 place) {
    Hit ground = FirmGround::Below(place, Physics::Unlimited);
    return ground ? ground.point.y : -Physics::Unlimited;
}

void IslandCheck::CheckPresent(uint8_t index, const IslandInfo& info) {
    std::string scene = IslandManager::GetIslandSceneName(index);
    if (Distance(info.IslandPosition(), Island::IslandPos) > 1)
        LogError("{}: the island lies elsewhere than the scene \"Game\" has it", scene);
    Vec3 player = SpawnManager::PlayerSpawnPos, boat = SpawnManager::BoatSpawnPos;
    float ground = GroundBelow(player), water = WaterManager::WaterHeight();
    if (player.y - ground > HighestStand || ground < water)
        LogError("{}: the spawn point of players doesn't stand on dry ground", scene);
    if (GroundBelow({boat.x, water + 1, boat.z}) > water - BoatDraught)
        LogError("{}: the spawn point of the boat lies aground", scene);
    Vec3 npc = info.MainQuestNpcPosition();
    if (std::fabs(GroundBelow(npc + Vec3::Up) - npc.y) > 0.5f)
        LogError("{}: the character of the main quest doesn't stand on the ground", scene);
}
