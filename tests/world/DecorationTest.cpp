#include "boat/BoatPlants.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "support/GameWorld.h"
#include "world/DecorationManager.h"
#include "world/IslandManager.h"
#include <gtest/gtest.h>

static std::vector<size_t> BatchesOf(std::string_view name) {
    std::vector<size_t> sizes;
    for (const auto& batch : Scenes::FindFirst<InstanceManager>()->GetInstanceType(name)->Batches)
        sizes.push_back(batch->Poses().size());
    return sizes;
}

TEST(Instances, AreDrawnInBatches) {
    GameWorld game;
    for (int i = 0; i < 2500; i++)
        InstanceManager::AddInstance("Shell", {static_cast<float>(i), 0, 0}, {}, Vec3::One);
    EXPECT_EQ(BatchesOf("Shell"), (std::vector<size_t>{1000, 1000, 500}));
    auto* box = Object::Create("Box")->Add<BoxCollider>();
    box->SetSize({101, 1, 1});
    InstanceManager::RemoveInstancesWithinBox(*box);
    EXPECT_EQ(BatchesOf("Shell"), (std::vector<size_t>{949, 1000, 500}));
    InstanceManager::Clear();
    EXPECT_EQ(BatchesOf("Shell"), std::vector<size_t>());
}

TEST(Instances, DontGrowThroughABoatThatHasLanded) {
    GameWorld game;
    for (float x : {0.0f, 10.0f, 20.0f}) InstanceManager::AddInstance("Shell", {x, 0, 0}, {}, Vec3::One);
    auto* boat = Object::Create("Boat");
    boat->Add<BoatPlants>();
    boat->SetPosition({10, 0.5f, 0});
    game.Run(1.2f);
    EXPECT_EQ(BatchesOf("Shell"), std::vector<size_t>{2});
    auto passesBy = [&] {
        boat->SetPosition(boat->Position() + Vec3::Right * 0.2f);
        return boat->Position().x > 25;
    };
    game.Until(passesBy, 10);
    EXPECT_EQ(BatchesOf("Shell"), std::vector<size_t>{2});
}

static size_t CountStrewn(float meshSize, float density) {
    Random random;
    DecorationManager::DecorationType type{"Shell", meshSize, density};
    type.PositionRandomness = 0;
    size_t count = 0;
    for (const auto& batch : DecorationManager::Strew(type, {}, 0, random)) count += batch.size();
    return count;
}

static void AddPlate(std::string_view layer, Vec3 position, Vec3 size) {
    Object* plate = Object::Create("Plate");
    plate->SetPosition(position);
    plate->SetLayer(Layers::Find(layer));
    plate->Add<BoxCollider>()->SetSize(size);
}

TEST(Decorations, AreStrewnWhereThereIsRoom) {
    World world;
    AddPlate("Level", {0, 1, 0}, {400, 1, 400});
    EXPECT_EQ(CountStrewn(60, 1), 4u);     // 2.5 plants in a row
    EXPECT_EQ(CountStrewn(60, 1.4f), 16u); // 3.5 plants in a row
    EXPECT_EQ(CountStrewn(10, 1), 225u);
    AddPlate("DecorationBlock", {0, 50, 0}, {1, 1, 1}); // where the corners of four fields meet
    EXPECT_EQ(CountStrewn(10, 1), 221u);
    AddPlate("DecorationBlock", {101, 50, 0}, {200, 1, 400}); // seven rows, with two of the four
    EXPECT_EQ(CountStrewn(10, 1), 225u - 7 * 15 - 2);
}

TEST(Decorations, BelongToTheirIslandAndTheSetting) {
    GameWorld game;
    IslandManager::LoadIsland(0);
    game.Run(0.5f);
    auto grass = BatchesOf("GrassTuft");
    ASSERT_FALSE(grass.empty());
    DecorationManager::ToggleLevelDecorations(false);
    EXPECT_EQ(BatchesOf("GrassTuft"), std::vector<size_t>());
    DecorationManager::ToggleLevelDecorations(true);
    EXPECT_EQ(BatchesOf("GrassTuft"), grass);
    IslandManager::UnloadIslands();
    game.Run(0.5f);
    EXPECT_EQ(BatchesOf("GrassTuft"), std::vector<size_t>());
}
