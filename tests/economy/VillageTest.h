#pragma once
#include "items/Interactable.h"
#include "items/ItemTest.h"
#include "world/Island.h"

// A host and a guest on the first island.
struct VillageTest : testing::Test {
    GameWorld host, guest;

    void SetUp() override {
        host.Host();
        for (GameWorld* world : {&host, &guest}) {
            if (world == &guest) guest.Join();
            ASSERT_TRUE(world->Until([] { return *Player::LocalPlayer && Island::CurIsland; }));
        }
    }
    static Player& Me(GameWorld& world) {
        world.Enter();
        return **Player::LocalPlayer;
    }
    static Object& Find(GameWorld& world, const char* name) {
        world.Enter();
        return *Island::CurIsland->object.FindBelow(name);
    }
    // Puts the player in front of the object.
    static void GoTo(GameWorld& world, const char* name) {
        const Object& place = Find(world, name);
        Me(world).LocalTeleport(place.Position() + place.Forward() * 1.3f, 0, true);
        world.Run(0.5f);
    }
    static void Use(GameWorld& world, const char* name) {
        Player& me = Me(world);
        Find(world, name).Get<Interactable>()->Interact(&me);
    }

    Ref<Item> GiveToGuest(const char* kind) {
        host.Enter();
        Player* player = PlayerManager::OtherPlayers->front();
        Item* item =
            ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), player->Position(), Quat(), player);
        host.Run(1);
        return item;
    }
};
