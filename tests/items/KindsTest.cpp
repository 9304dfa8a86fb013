#include "core/SaveRecords.h"
#include "engine/math/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "items/ItemTest.h"
#include "world/Island.h"

// Spawns the item as from a save, where creatures are dead.
static Item* SpawnKind(const Item* kind, Vec3 place, Quat pose) {
    return ItemManager::SpawnSavedItem(Item::ItemToSavedItem(0, kind), place, pose);
}

// This also holds for every item that is added later.
TEST_F(ItemTest, EveryKindOfThingFallsAndLiesStillOnTheGround) {
    host.Enter();
    std::vector<Ref<Item>> items;
    for (const Item* kind : GameInfo::GetAllSpawnables()) {
        auto place = static_cast<float>(items.size());
        Vec3 above{std::fmod(place, 10.0f) * 4 - 18, Floor + 4, std::floor(place / 10) * 4 - 18};
        items.push_back(SpawnKind(kind, above, Quat()));
    }
    host.Run(15);
    std::erase_if(items, [](const Ref<Item>& item) { return !item; }); // a dead boss disappears by itself
    for (const Ref<Item>& item : items) {
        Vec3 place = item->object.Position();
        EXPECT_TRUE(item->Rig()->IsAsleep())
            << item->object.Name() << " at speed " << item->Rig()->Velocity().Length();
        EXPECT_TRUE(place.y > Floor - 0.1f && place.y < Floor + 3)
            << item->object.Name() << " is at " << place.y;
    }
}

static Hit FindGround(Random& random) {
    for (;;) {
        Vec3 above = *Island::IslandPos + Vec3{random.Float(-110, 110), 60, random.Float(-110, 110)};
        Hit ground = Physics::Raycast(above, -Vec3::Up, 60, GameInfo::Instance->LevelLayer);
        if (ground && ground.normal.y > 0.93f) return ground;
    }
}

// Some items may still roll, but none may tremble.
TEST(ItemKindsTest, ThingsComeToRestOnHillsides) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
    OnlineIslandManager::TpToSpecificIsland(2);
    game.Run(1);
    Random random(2);
    std::vector<Ref<Item>> items;
    for (const Item* kind : GameInfo::GetAllSpawnables())
        for (int i = 0; i < 4; i++) {
            Quat pose = Quat::Euler(random.Float(0, 360), random.Float(0, 360), random.Float(0, 360));
            Vec3 place = FindGround(random).point + Vec3::Up * (kind->ModelHeight() + 1);
            items.push_back(SpawnKind(kind, place, pose));
        }
    game.Run(20);
    std::erase_if(items, [](const Ref<Item>& item) { return !item; });
    std::vector<Vec3> places;
    for (const Ref<Item>& item : items) places.push_back(item->object.Position());
    game.Run(4);
    int shaking = 0;
    for (size_t i = 0; i < items.size(); i++) {
        bool isMoving = !items[i]->RigidbodySync()->IsStationary() && !items[i]->IsUnderWater();
        shaking += isMoving && Distance(places[i], items[i]->object.Position()) < 0.02f;
    }
    EXPECT_EQ(shaking, 0);
}
