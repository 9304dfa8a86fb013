#include "engine/physics/Body.h"
#include "items/ItemTest.h"

// Whatever somebody adds to the catalogue.
TEST_F(ItemTest, EveryKindOfThingFallsAndLiesStillOnTheGround) {
    host.Enter();
    std::vector<Ref<Item>> items;
    for (const Item* kind : GameInfo::GetAllSpawnables()) {
        auto place = static_cast<float>(items.size());
        Vec3 above{std::fmod(place, 10.0f) * 4 - 18, Floor + 4, std::floor(place / 10) * 4 - 18};
        items.push_back(ItemManager::SpawnNewItem(kind, above, Quat()));
    }
    host.Run(15);
    for (const Ref<Item>& item : items) {
        Vec3 place = item->object.Position();
        EXPECT_TRUE(item->Rig()->IsAsleep())
            << item->object.Name() << " at speed " << item->Rig()->Velocity().Length();
        EXPECT_TRUE(place.y > Floor - 0.1f && place.y < Floor + 3)
            << item->object.Name() << " is at " << place.y;
    }
}
