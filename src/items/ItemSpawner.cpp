#include "items/ItemSpawner.h"
#include "GameFramework/Chance.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "creatures/Creature.h"
#include "creatures/CreatureManager.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "items/ItemManager.h"
#include "items/Radio.h"
#include "player/Player.h"
#include "world/IslandGround.h"
#include "world/SpawnUtils.h"

FIELDS(ItemSpawner, _isActive, _itemToSpawn, _spawnBox, _maxItemsSpawned, _spawnCount, _spawnDelay,
       _spawnInstant, _onlySpawnOnce, _useRandomRotation, _spawnInAir, _spawnsDeadCreature,
       _startFrequencyForRadio)

void ItemSpawner::OnStart() {
    if (Network::IsServer() && _itemToSpawn) Work();
}

// Items that no player has ever held disappear with their island, even beside the players: the next visit lays them out
// again, so there would be more and more of them.
void ItemSpawner::OnDestroy() {
    std::erase_if(_itemsSpawned, [](const Ref<Item>& item) { return !item || item->BelongsToPlayers(); });
    ItemManager::RemoveItems(std::move(_itemsSpawned));
}

Routine ItemSpawner::Work() {
    co_await Until([] { return Server::Instance && !IslandGround::IsBuilding; });
    if (_onlySpawnOnce) {
        LayOutFind();
        co_return;
    }
    while (_isActive) {
        if (!_spawnInstant || _hasSpawned) co_await Seconds{_spawnDelay};
        SpawnBatch();
        _hasSpawned = true;
    }
}

// Lays the item out again at each visit until a player takes it. The world remembers that it was taken; otherwise each
// visit would bring another one.
Routine ItemSpawner::LayOutFind() {
    std::string name = object.GetScene()->Name() + "/" + object.Name();
    if (!_isActive || (SaveManager::CurServerSave && SaveManager::CurServerSave->HasFound(name))) co_return;
    if (!_spawnInstant) co_await Seconds{_spawnDelay};
    SpawnBatch();
    co_await Until([this] {
        return std::ranges::any_of(_itemsSpawned,
                                   [](const Ref<Item>& item) { return item && item->BelongsToPlayers(); });
    });
    if (SaveManager::CurServerSave) SaveManager::CurServerSave->Finds.push_back(name);
}

void ItemSpawner::SpawnBatch() {
    CheckSpawnedItems();
    const Item& kind = *_itemToSpawn->Get<Item>();
    for (int i = 0; i < _spawnCount && std::ssize(_itemsSpawned) < _maxItemsSpawned; i++) {
        Vec3 point = SpawnUtils::GetRandomSpawnPoint(*_spawnBox, _spawnInAir);
        if (point == Vec3::Zero) continue;
        auto yaw = static_cast<float>(Chance->Int(0, 360));
        Quat rotation = _useRandomRotation ? Quat::Euler(0, yaw, 0) : object.Rotation();
        _itemsSpawned.push_back(ItemManager::SpawnNewItem(
            &kind, point + Vec3::Up * kind.ModelHeight(), rotation, nullptr, [this](Item& item) {
                if (auto* radio = item.Get<Radio>()) radio->SetFrequency(_startFrequencyForRadio);
                if (auto* creature = item.Get<Creature>()) CreatureManager::MakeRareByChance(*creature);
            }));
    }
}

void ItemSpawner::CheckSpawnedItems() {
    std::erase_if(_itemsSpawned, [this](const Ref<Item>& item) {
        if (!item || !item->object.IsActive() || item->SyncedHolder()) return true;
        return item->Get<Creature>() && !item->IsAlive() && !_spawnsDeadCreature;
    });
}
