#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class Body;
class Item;
class Player;
struct SavedItem;
struct ServerSaveObject;

// Knows all things of this peer's world, lets them float, and lets go what nobody holds any more. Stands in the scene
// "Game".
class ItemManager : public Component {
    COMPONENT(ItemManager, Component)
public:
    static inline Static<Ref<ItemManager>> Instance;
    static inline Static<std::vector<Ref<Item>>> Items; // those in inventories too

    // Whose part it is; none when it belongs to no thing.
    static Item* Get(const Object* part);
    static Item* Get(const Collider& collider);
    static Item* Get(const Contact& contact); // what is touched

    // Host only: a new one of a kind, which everybody sees; for a player's hands if one is given. What it shall be like from
    // the start is up to `prepare`.
    static Item* SpawnNewItem(const Item* toSpawn, Vec3 position, Quat rotation, Player* holder = nullptr,
                              const std::function<void(Item&)>& prepare = {});
    // The same of one that was saved, for a player's hands if one is given; none when there is no such kind any more.
    static Item* SpawnSavedItem(const SavedItem& saved, Vec3 position, Quat rotation,
                                Player* holder = nullptr);

    // What a gull would like to take from there: the nearest thing that it sees.
    static Item* AvailableItemForBird(Vec3 from);

    // The players are elsewhere: what they left behind goes, a little each frame.
    static void OnIslandUnloaded();
    static void RemoveItems(std::vector<Ref<Item>> items);

protected:
    void OnCreate() override;
    void OnStep() override;

private:
    static void Swim(Item& item);
    static void Lift(const Item& item, Body& body);
    void RideWaves(Item& item);

    void WriteWorld(ServerSaveObject& world);
    Routine LayOutSavedItems();
    Routine RemoveSlowly(std::vector<Ref<Item>> items);

    float _itemFloatSmoothness = 2; // a second
    float _removeDistOnIslandLoading = 50;

    static inline SessionStatic<bool> _hasLaidOut{false};
};
