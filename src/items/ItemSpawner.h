#pragma once
#include "engine/scene/Component.h"

class BoxCollider;
class Item;
class Template;

// Keeps a part of an island stocked with things of one kind. Stands in its scene; the host alone minds it.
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
    bool _spawnInstant = true;   // the first ones come without a wait
    bool _onlySpawnOnce = false; // in each world
    bool _useRandomRotation = true;
    bool _spawnInAir = false;
    bool _spawnsDeadCreature = false; // which then fill its number too
    float _startFrequencyForRadio = 98;

    std::vector<Ref<Item>> _itemsSpawned;
    bool _hasSpawned = false;
};
