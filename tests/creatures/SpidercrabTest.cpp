#include "creatures/bosses/Spidercrab.h"
#include "creatures/bosses/BossManager.h"
#include "items/ItemTest.h"
#include "player/PlayerVitals.h"

struct SpidercrabTest : ItemTest {
    static Spidercrab* Crab(GameWorld& world) {
        world.Enter();
        Creature* boss = *BossManager::Boss;
        return static_cast<Spidercrab*>(boss);
    }
    static int Count(GameWorld& world, const char* kind) {
        world.Enter();
        uint8_t id = GameInfo::GetSpawnable(kind)->ID();
        return static_cast<int>(std::count_if(ItemManager::Items->begin(), ItemManager::Items->end(),
                                              [id](const Item* item) { return item->ID() == id; }));
    }
};

TEST_F(SpidercrabTest, ChargesPinchesAndLosesItsBreath) {
    Spawn("spidercrab", {0, Floor + 1.5f, 9});
    host.Run(0.5f);
    for (CrabState state : {CrabState::Attacking, CrabState::Stunned, CrabState::Walking})
        ASSERT_TRUE(guest.Until([&] { return Crab(guest)->CurState() == state; }, 20));
    EXPECT_NEAR(Distance(Crab(host)->object.Position(), Crab(guest)->object.Position()), 0, 0.5f);
    // Nobody steps aside.
    ASSERT_TRUE(
        host.Until([&] { return Me(host).Vitals()->Health() + Me(guest).Vitals()->Health() < 200; }, 20));
    EXPECT_EQ(std::min(Me(host).Vitals()->Health(), Me(guest).Vitals()->Health()), 100 - 18);
}

TEST_F(SpidercrabTest, BurstsAndLeavesItsShellToWhoBeatIt) {
    Spawn("spidercrab", {0, Floor + 1.5f, 9});
    host.Run(0.5f);
    Player& me = Me(guest);
    Crab(guest)->LocalHit(nullptr, {}, Vec3::Forward, &me, 10000, false, {}, false);
    host.Run(0.5f);
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_FALSE(Crab(*world));
        EXPECT_EQ(Count(*world, "spidercrab"), 1); // it tumbles
    }
    host.Run(4);
    for (GameWorld* world : {&host, &guest}) {
        EXPECT_EQ(Count(*world, "spidercrab"), 0);
        EXPECT_EQ(Count(*world, "spidercrabshell"), 1);
        EXPECT_EQ(Count(*world, "crabmeat"), 4);
    }
}
