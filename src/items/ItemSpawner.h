#pragma once
#include "engine/scene/Component.h"

class BoxCollider;
class Item;
class Template;

// Keeps a part of an island stocked with items of one kind. Stands in the island's scene; only the host runs it.
class ItemSpawner : public Component {
    COMPONENT(ItemSpawner, Component)
protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    Routine Work();
    Routine LayOutFind();
    void SpawnBatch();
    void CheckSpawnedItems();

    bool _isActive = true;
    Template* _itemToSpawn = nullptr;
    Ref<BoxCollider> _spawnBox;
    int _maxItemsSpawned = 10;
    int _spawnCount = 1; // attempts at a time
    float _spawnDelay = 10;
    bool _spawnInstant = true;   // the first items appear without a delay
    bool _onlySpawnOnce = false; // once in each world
    bool _useRandomRotation = true;
    bool _spawnInAir = false;
    bool _spawnsDeadCreature = false; // dead creatures count as present, so no new ones replace them
    float _startFrequencyForRadio = 98;

    std::vector<Ref<Item>> _itemsSpawned;
    bool _hasSpawned = false;
};
