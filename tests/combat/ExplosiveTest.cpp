#include "combat/Explosive.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "combat/CombatTest.h"
#include "combat/Explosion.h"
#include "core/GameRules.h"
#include "core/Server.h"
#include "core/ServerSettings.h"
#include "creatures/Creature.h"
#include "engine/physics/Body.h"
#include "items/HeldUses.h"
#include "player/PlayerVitals.h"

struct ExplosiveTest : CombatTest {
    Explosive& Bomb(GameWorld& world, uint32_t id) { return static_cast<Explosive&>(*Find(world, id)); }
    bool IsBurning(GameWorld& world, uint32_t id) {
        return Find(world, id)->object.Find("Model/Fuse")->IsActive();
    }
    bool IsGone(uint32_t id) { return !Find(host, id) && !Find(guest, id); }
};

TEST_F(ExplosiveTest, AGuestLightsDynamiteAndItKillsWhatIsNear) {
    Stand(host, {20, Standing, -20});
    Stand(guest, {-20, Standing, -20});
    uint32_t near = Place("crab", {1.5f, Floor + 0.3f, 0}), far = Place("crab", {12, Floor + 0.3f, 12});
    Find(host, near)->RigidbodySync()->Freeze(true); // so that the crab doesn't walk away
    uint32_t stick = Place("dynamite", {-20, Floor + 0.3f, -19});
    Take(guest, stick);
    guest.Run(0.5f);
    Bomb(guest, stick).PrimaryInput({});
    guest.Run(0.1f);
    EXPECT_FALSE(IsBurning(guest, stick)); // the hand with the lighter is still moving
    guest.Run(0.6f);
    EXPECT_TRUE(IsBurning(host, stick) && IsBurning(guest, stick));
    Find(guest, stick)->Drop(true);
    guest.Run(0.2f);
    Vec3 beside = Find(host, near)->object.Position() + Vec3{0, 0.3f, 0.5f};
    Find(host, stick)->RigidbodySync()->StartSimulateLocal(beside, Quat());
    host.Run(2.6f);
    EXPECT_FALSE(IsGone(stick)); // the fuse burns for 4 seconds
    EXPECT_TRUE(Find(host, near)->IsAlive());
    host.Run(1);
    EXPECT_TRUE(IsGone(stick));
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_FALSE(Find(*world, near)->IsAlive());
        EXPECT_TRUE(Find(*world, far)->IsAlive());
    }
}

TEST_F(ExplosiveTest, AFuseGoesOutInAPocket) {
    uint32_t stick = Place("dynamite", Near);
    Take(guest, stick);
    guest.Run(0.5f);
    Bomb(guest, stick).PrimaryInput({});
    EXPECT_TRUE(Bomb(guest, stick).Uses().hint.empty()) << "it burns before the host has answered";
    guest.Run(2);
    ASSERT_TRUE(IsBurning(host, stick) && IsBurning(guest, stick));
    auto putAwayOrTakeOut = [&] {
        Me(guest).Inventory()->LocalTrySelectSlot(0);
        guest.Run(1);
    };
    putAwayOrTakeOut();
    ASSERT_TRUE(Find(guest, stick)->IsInInventory());
    putAwayOrTakeOut();
    guest.Run(4);
    ASSERT_TRUE(Find(host, stick));
    EXPECT_FALSE(IsBurning(host, stick) || IsBurning(guest, stick));
    Bomb(guest, stick).PrimaryInput({});
    guest.Run(3);
    EXPECT_FALSE(IsGone(stick)) << "the fuse has its whole length again";
    guest.Run(1.5f);
    EXPECT_TRUE(IsGone(stick));
}

TEST_F(ExplosiveTest, NobodySetsItOffFromAfarOrInAPocket) {
    uint32_t stick = Place("dynamite", Near);
    Take(host, stick);
    host.Run(0.5f);
    auto ignite = [&] {
        Player* me = &Me(guest);
        Server::Instance->ActivateExplosive(&Bomb(guest, stick), Network::Tick(), true, true, me);
        host.Run(0.5f);
    };
    Stand(guest, {0, Standing, 5000});
    ignite();
    EXPECT_TRUE(Find(host, stick));
    Stand(guest, {0, Standing, 20});
    Me(host).Inventory()->LocalTrySelectSlot(0);
    host.Run(0.5f);
    ASSERT_TRUE(Find(host, stick)->IsInInventory());
    ignite();
    EXPECT_TRUE(Find(host, stick));
}

TEST_F(ExplosiveTest, WhoHasLeftHurtsNobodyWithoutFriendlyFire) {
    Stand(host, {0, Standing, 0});
    Stand(guest, {0, Standing, 2});
    uint32_t stick = Place("dynamite", Near);
    Take(guest, stick);
    guest.Run(0.5f);
    host.Enter();
    ServerSettings::Instance->ToggleFriendlyFire(false);
    Bomb(guest, stick).PrimaryInput({});
    guest.Run(0.3f);
    Find(guest, stick)->Drop(true);
    guest.Run(0.5f);
    guest.Leave();
    host.Run(6);
    EXPECT_FALSE(Find(host, stick));
    EXPECT_EQ(Me(host).Vitals()->Health(), 100);
}

TEST_F(ExplosiveTest, NobodyLightsItDuringATruce) {
    uint32_t grenade = Place("grenade", Near);
    Take(host, grenade);
    host.Run(0.3f);
    for (bool isTruce : {true, false}) {
        host.Enter();
        GameRules::Current->Truce = isTruce;
        Bomb(host, grenade).PrimaryInput({});
        host.Run(0.5f);
        EXPECT_EQ(IsBurning(host, grenade), !isTruce);
    }
}

TEST_F(ExplosiveTest, AShotSetsItOffAtOnceAndItsNeighbourAfterAMoment) {
    Stand(host, {20, Standing, -20});
    uint32_t first = Place("dynamite", {0, Floor + 0.3f, 0}),
             second = Place("dynamite", {2, Floor + 0.3f, 0});
    Bomb(host, first).ForceExplode(&Me(host), true);
    host.Run(0.1f);
    EXPECT_FALSE(Find(host, first));
    EXPECT_TRUE(Find(host, second));
    host.Run(0.5f);
    EXPECT_TRUE(IsGone(second));
}

// The pieces of an explosion aren't shared: each game has its own.
TEST_F(ExplosiveTest, AKegFliesApartAndItsStavesAreBlownOnUntilTheyAreGone) {
    auto staveSpeed = [](GameWorld& world) {
        world.Enter();
        const Explosion* debris = Scenes::FindFirst<Explosion>();
        if (!debris) return -1.0f;
        float most = 0;
        for (const Body* stave : debris->object.AllInChildren<Body>())
            most = std::max(most, stave->Velocity().Length());
        return most;
    };
    Stand(host, {20, Standing, -20});
    uint32_t keg = Place("powderkeg", {0, Floor + 0.3f, 0}),
             grenade = Place("grenade", {14, Floor + 0.3f, 0});
    Bomb(host, keg).ForceExplode(&Me(host), true);
    host.Run(0.2f);
    for (GameWorld* world : {&host, &guest}) EXPECT_GT(staveSpeed(*world), 1.5f);
    host.Run(4);
    for (GameWorld* world : {&host, &guest}) EXPECT_NEAR(staveSpeed(*world), 0.2f, 0.2f);
    Find(host, grenade)->RigidbodySync()->StartSimulateLocal({0, Floor + 0.1f, 0}, Quat());
    Bomb(host, grenade).ForceExplode(&Me(host), true);
    host.Run(0.2f);
    for (GameWorld* world : {&host, &guest}) EXPECT_GT(staveSpeed(*world), 1);
    host.Run(6);
    for (GameWorld* world : {&host, &guest}) EXPECT_EQ(staveSpeed(*world), -1);
}

TEST_F(ExplosiveTest, UnderWaterItThrowsUpFishAndSparesSwimmers) {
    uint32_t stick = Spawn("dynamite", {50, -1, 0});
    Stand(guest, {51, 0, 0});
    int health = Me(guest).Vitals()->Health();
    Find(host, stick)->RigidbodySync()->StartSimulateLocal({50, -1, 0}, Quat());
    Bomb(host, stick).ForceExplode(&Me(host), true);
    host.Run(0.2f);
    host.Enter();
    int fish = 0;
    for (const Ref<Item>& item : *ItemManager::Items) fish += item->Get<Creature>() && !item->IsAlive();
    EXPECT_TRUE(fish == 3 || fish == 4) << fish;
    EXPECT_EQ(Me(guest).Vitals()->Health(), health);
}

// There is an achievement for a boat that flies 10 metres high.
TEST(ExplosionTest, KegsLetTheBoatFlyAndDynamiteRocksIt) {
    GameWorld game;
    game.Host();
    ASSERT_TRUE(game.Until([] { return GameWorld::IsPlaying() && BoatManager::Boat; }));
    game.Run(3);
    const Object& boat = *BoatManager::Boat->VisualBoat();
    auto blow = [&](const char* kind) {
        for (int i = 0; i < 3; i++)
            ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), boat.ToWorld({0, -0.9f, 0}), Quat())
                ->Get<Explosive>()
                ->ForceExplode(nullptr, true);
        float top = 0;
        for (int i = 0; i < 60; i++) {
            game.Run(0.05f);
            top = std::max(top, boat.Position().y);
        }
        return top;
    };
    EXPECT_LT(blow("dynamite"), 1);
    EXPECT_GT(blow("powderkeg"), 10);
}
