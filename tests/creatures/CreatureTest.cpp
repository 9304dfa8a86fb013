#include "creatures/Creature.h"
#include "core/SaveManager.h"
#include "core/SaveRecords.h"
#include "items/ItemTest.h"

struct CreatureTest : ItemTest {
    static Creature* Get(GameWorld& world, uint32_t id) { return static_cast<Creature*>(Find(world, id)); }
    static void Punch(GameWorld& world, uint32_t id, int damage) {
        Player& me = Me(world);
        auto* creature = Get(world, id);
        creature->LocalHit(nullptr, creature->object.Position(), Vec3::Forward, &me, damage, false, {},
                           false);
    }
};

TEST_F(CreatureTest, AGuestKillsOneAndEverybodyKnows) {
    uint32_t id = Place("halibut", {3, Floor + 0.5f, 3});
    int worth = Get(host, id)->TotalWorth(), kills = 0;
    EXPECT_FALSE(Get(guest, id)->CanPickUp());
    Creature::OnCreatureDeath->Add(Get(guest, id), [&] { kills++; });
    int half = Get(guest, id)->MaxHp() / 2 + 1;
    Punch(guest, id, half);
    Punch(guest, id, half);
    Punch(guest, id, half); // before the host has answered
    EXPECT_EQ(kills, 1);
    host.Run(0.5f);
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_TRUE(Get(*world, id)->IsDead());
        EXPECT_TRUE(Get(*world, id)->CanPickUp());
        EXPECT_FLOAT_EQ(Get(*world, id)->KillScoreMultiplier(), 1.05f);
    }
    EXPECT_EQ(Get(host, id)->TotalWorth(), static_cast<int>(static_cast<float>(worth) * 1.05f));
    EXPECT_TRUE(SaveManager::HasKilledCreature(Get(guest, id)->ID(), false));
}

TEST_F(CreatureTest, WhatWasCarriedComesBackAsItWas) {
    host.Enter();
    SavedItem saved = Item::ItemToSavedItem(0, GameInfo::GetSpawnable("mackerel"));
    saved.Weight = 1.4f;
    saved.KillScoreMultiplier = 2.5f;
    saved.IsDripCreature = true;
    uint32_t id = ItemManager::SpawnSavedItem(saved, {2, Floor + 1, 2}, Quat())->NetId();
    GameWorld late;
    Join(late);
    late.Run(0.5f);
    for (GameWorld* world : {&host, &guest, &late}) {
        auto* creature = Get(*world, id);
        EXPECT_TRUE(creature->IsDead() && creature->CanPickUp() && creature->IsDrip());
        EXPECT_FALSE(SaveManager::HasKilledCreature(creature->ID(), true)); // not here
        SavedItem again = Item::ItemToSavedItem(0, creature);
        EXPECT_EQ(again.Weight, 1.4f);
        EXPECT_EQ(again.KillScoreMultiplier, 2.5f);
        EXPECT_TRUE(again.IsDripCreature);
    }
}

#include <iostream>
TEST(Dbg, Island) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return *Player::LocalPlayer != nullptr; }));
    for (int i = 0; i < 8; i++) {
        game.Run(1.5f);
        for (Item* item : *ItemManager::Items)
            if (item->Get<Creature>() && item->Get<Creature>()->MaxHp() > 0) {
                Vec3 p = item->object.Position();
                std::cout << i << " " << item->object.Name() << " " << p.x << " " << p.y << " " << p.z << " alive " << item->IsAlive() << "\n";
            }
    }
}
