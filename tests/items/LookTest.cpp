#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "items/AudioImpactManager.h"
#include "items/GrillBox.h"
#include "items/ItemTest.h"
#include "player/PlayerCamera.h"
#include "player/PlayerHolding.h"

static GrillBox* LightGrill(GameWorld& world, Vec3 place) {
    world.Enter();
    Object* grill = Instantiate(Assets::Load<Template>("World/Grill"), place, Quat());
    grill->Get<GrillBox>()->Unlock();
    return grill->Get<GrillBox>();
}

static float ShownCookness(const Item& item) {
    const ShaderValues::Value* value =
        item.object.GetInChildren<MeshRenderer>()->Values().Find(ShaderProperty("_Cookness"));
    return value ? value->numbers.x : 0;
}

TEST_F(ItemTest, WhatLiesOnTheGrillIsDoneThenBurntForEveryone) {
    Vec3 place{4, Floor, 4};
    for (GameWorld* world : {&host, &guest}) LightGrill(*world, place);
    uint32_t fish = Spawn("coconut", place + Vec3::Up * 0.85f),
             aside = Spawn("coconut", place + Vec3::Right * 3);
    int raw = Find(host, fish)->TotalWorth();
    host.Run(9);
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_NEAR(Find(*world, fish)->Cookness(), 1.1f, 0.15f);
        EXPECT_NEAR(ShownCookness(*Find(*world, fish)), 1.1f, 0.15f);
        EXPECT_EQ(Find(*world, aside)->Cookness(), 0);
    }
    EXPECT_GT(Find(host, fish)->TotalWorth(), raw);
    host.Run(10);
    EXPECT_EQ(Find(guest, fish)->Cookness(), 2);
}

TEST_F(ItemTest, FoodThatIsDroppedBeforeTheGrillFliesOntoIt) {
    Vec3 place{4, Floor, 4};
    LightGrill(host, place);
    Player& me = Me(host);
    me.LocalTeleport(place - Vec3::Forward * 1.8f + Vec3::Up, 0, true);
    me.Camera()->AddTouchLook({0, -25});
    for (int lying = 0; lying < 3; lying++) {
        Item* food = Find(host, Spawn("crabmeat", place + Vec3{0, 0.5f, -2}));
        food->PickUp(&me, true, true);
        host.Run(0.5f);
        me.Holding()->FeedDropFromUI();
        host.Run(3);
        EXPECT_GT(food->Cookness(), 0.2f) << "beside " << lying << " others";
    }
}

TEST_F(ItemTest, LavaCooksAtOnceButSavesNothingBurnt) {
    for (auto [before, after] : {std::pair{0.3f, 1.0f}, {1.4f, 1.4f}}) {
        uint32_t id = Place("coconut", {3, Floor + 0.3f, 3});
        Find(host, id)->CookItem(before);
        Find(host, id)->CookWithlava();
        host.Run(0.2f);
        EXPECT_FLOAT_EQ(Find(guest, id)->Cookness(), after);
    }
}

TEST_F(ItemTest, AFallIsHeardByEveryoneATouchByNobody) {
    uint32_t falls = Spawn("crate", {3, Floor + 3, 3}), lies = Spawn("crate", {-3, Floor + 0.32f, 3});
    host.Run(2);
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_GT(Find(*world, falls)->TimeOfLastImpact, 0);
        EXPECT_LT(Find(*world, lies)->TimeOfLastImpact, 0);
    }
}

TEST(ImpactSounds, AreChosenBySpeed) {
    GameWorld game;
    const auto& wood = *Assets::Load<ImpactSoundType>("Sounds/Impacts/Wood");
    struct {
        float speed;
        const char* clip;
    } cases[] = {{0.5f, nullptr}, {1, "Wood_1"}, {4, "Wood_2"}, {30, "Wood_3"}};
    for (auto [speed, clip] : cases) {
        const ImpactSoundType::Sound* sound = wood.Choose(speed);
        EXPECT_EQ(sound ? sound->Clip : "", clip ? clip : "") << speed;
    }
    EXPECT_LT(wood.Volume(1), wood.Volume(4));
    EXPECT_EQ(wood.Volume(30), wood.Volume(9));
}
