#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class Body;
class Item;
class Player;
struct SavedItem;
struct ServerSaveObject;

// Knows all items of this peer's world, makes them float, and keeps what players leave lying: on an island until they
// come back there, on the boat and in the save. Stands in the scene "Game".
class ItemManager : public Component {
    COMPONENT(ItemManager, Component)
public:
    static inline Static<Ref<ItemManager>> Instance;
    static inline Static<std::vector<Ref<Item>>> Items; // also those in inventories

    // The item that the object belongs to; none if it belongs to no item.
    static Item* Get(const Object* part);
    static Item* Get(const Collider& collider);
    static Item* Get(const Contact& contact); // the item that was touched

    // Host only. Creates an item of the same kind, which everybody sees; with a holder, in that player's hands.
    // `prepare` can change the item before it enters the session.
    static Item* SpawnNewItem(const Item* toSpawn, Vec3 position, Quat rotation, Player* holder = nullptr,
                              const std::function<void(Item&)>& prepare = {});
    // The same for a saved item. Returns none if its kind doesn't exist any more.
    static Item* SpawnSavedItem(const SavedItem& saved, Vec3 position, Quat rotation,
                                Player* holder = nullptr);

    // What a gull at this place would take: the nearest item that the gull sees.
    static Item* AvailableItemForBird(Vec3 from);

    // Called when the players have left an island, and when they have reached one. Removes what they left behind, a few
    // items in each frame; lays out what they once left here.
    static void OnIslandUnloaded();
    static void OnIslandLoaded();
    static void RemoveItems(std::vector<Ref<Item>> items);

protected:
    void OnCreate() override;
    void OnStep() override;

private:
    static void Swim(Item& item);
    static void Lift(const Item& item, Body& body);
    void RideWaves(Item& item);

    void WriteWorld(ServerSaveObject& world);
    Routine LayOut();
    Routine RemoveSlowly(std::vector<Ref<Item>> items);

    float _itemFloatSmoothness = 2; // share of the way to the surface, a second
    float _removeDistOnIslandLoading = 50;
};
