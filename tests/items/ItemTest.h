#pragma once
#include "core/GameInfo.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/OtherPlayer.h"
#include "player/Player.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "support/GameWorld.h"
#include <gtest/gtest.h>

// A host and a guest in the scene "DevIsland", and items.
struct ItemTest : testing::Test {
    static constexpr float Floor = 2; // height of the ground
    static constexpr Vec3 Near{0, Floor + 0.5f, 1.2f};

    GameWorld host, guest;

    void SetUp() override {
        host.Host();
        ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
        OnlineIslandManager::TpToSpecificIsland(5);
        ASSERT_TRUE(host.Until([] { return Scenes::Find("DevIsland"); }));
        Join(guest);
        host.Run(1); // until both players stand on the ground
    }

    static void Join(GameWorld& world) {
        world.Join();
        ASSERT_TRUE(world.Until([] { return *Player::LocalPlayer && Scenes::Find("DevIsland"); }));
    }

    // The player of this game, and this game's copy of an item.
    static Player& Me(GameWorld& world) {
        world.Enter();
        return **Player::LocalPlayer;
    }
    // Puts the player of a game elsewhere, as the host does.
    void Bring(GameWorld& world, Vec3 place, float yaw = 0, bool instant = true) {
        uint32_t id = Me(world).Owner().id;
        host.Enter();
        for (const Ref<Player>& player : *PlayerManager::Players)
            if (player->Owner().id == id) player->Other()->ExpectAt(place);
        Me(world).LocalTeleport(place, yaw, instant);
    }
    static Item* Find(GameWorld& world, uint32_t id) {
        world.Enter();
        Object* object = Network::Find(id);
        return object ? object->Get<Item>() : nullptr;
    }

    uint32_t Spawn(const char* kind, Vec3 position) {
        host.Enter();
        Item* item = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), position, Quat());
        return item->NetId();
    }
    // Puts an item on the ground and waits until all games know it.
    uint32_t Place(const char* kind, Vec3 position) {
        uint32_t id = Spawn(kind, position);
        host.Run(1.5f);
        return id;
    }
    static void Take(GameWorld& world, uint32_t id) { Find(world, id)->PickUp(&Me(world), true, true); }

    // The id of the player who has the item, as this game sees it; 0 if nobody has it.
    static uint32_t HolderOf(GameWorld& world, uint32_t id) {
        const Player* holder = Find(world, id)->Holder();
        return holder ? holder->Owner().id : 0;
    }
    static Item* InHandOf(GameWorld& world, uint32_t player) {
        world.Enter();
        for (const Ref<Player>& other : *PlayerManager::Players)
            if (other->Owner().id == player) return other->Holding()->HeldItem();
        return nullptr;
    }
};
