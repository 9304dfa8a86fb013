#include "combat/Melee.h"
#include "combat/CombatTest.h"
#include "core/SaveRecords.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/recipes/Mesh.h"

struct MeleeTest : CombatTest {
    // With an axe in the hands, in front of the victim.
    void Confront(GameWorld& attacker, GameWorld& victim) {
        Stand(attacker, {0, Standing, 0});
        Stand(victim, {0, Standing, 1.5f});
        Arm("fireaxe", attacker);
    }
    Melee& Blade(GameWorld& world) { return static_cast<Melee&>(*Find(world, gun)); }
    void Swing(GameWorld& world, float seconds) {
        Blade(world).PrimaryInput({});
        world.Run(seconds);
        Blade(world).PrimaryInputCancel({});
        world.Run(1);
    }
};

TEST_F(MeleeTest, BladesHurtWhoStandsBeforeThemButNotThroughWalls) {
    for (GameWorld* attacker : {&host, &guest}) {
        GameWorld& victim = attacker == &host ? guest : host;
        Confront(*attacker, victim);
        int before = Me(victim).Vitals()->Health();
        Swing(*attacker, 0.1f);
        int after = Me(victim).Vitals()->Health();
        EXPECT_LT(after, before);

        Object* walls[2];
        for (GameWorld* world : {&host, &guest}) {
            world->Enter();
            Object*& wall = walls[world == &guest];
            wall = Object::Create("Wall");
            wall->SetLayer(Layers::Find("Level"));
            wall->SetPosition({0, Floor + 1, 0.75f});
            wall->Add<BoxCollider>()->SetSize({4, 4, 0.1f});
        }
        Swing(*attacker, 0.1f);
        EXPECT_EQ(Me(victim).Vitals()->Health(), after);
        for (GameWorld* world : {&host, &guest}) {
            world->Enter();
            Destroy(walls[world == &guest]);
        }
        Find(*attacker, gun)->Drop(true);
        host.Run(0.5f);
    }
}

TEST_F(MeleeTest, WhoDropsABladeDuringTheBlowHitsNobody) {
    LogCapture log;
    for (GameWorld* attacker : {&host, &guest}) {
        GameWorld& victim = attacker == &host ? guest : host;
        Confront(*attacker, victim);
        int before = Me(victim).Vitals()->Health();
        Blade(*attacker).PrimaryInput({});
        attacker->Run(0.06f);
        Find(*attacker, gun)->Drop(true);
        host.Run(1);
        EXPECT_EQ(Me(victim).Vitals()->Health(), before);
        Take(*attacker, gun);
        host.Run(0.5f);
        Swing(*attacker, 0.1f);
        EXPECT_LT(Me(victim).Vitals()->Health(), before);
        Find(*attacker, gun)->Drop(true);
        host.Run(0.5f);
    }
    EXPECT_FALSE(log.Contains("error")) << log.Text();
}

TEST_F(MeleeTest, BladesGoToWhatTheyHit) {
    Stand(host, {0, Standing, 0});
    Arm("knife", host);
    // How far the blade gets when the guest stands that far away.
    auto reach = [&](float distance) {
        Stand(guest, {0, Standing, distance});
        Blade(host).PrimaryInput({});
        Blade(host).PrimaryInputCancel({});
        float farthest = 0;
        for (int frame = 0; frame < 50; frame++) {
            host.Run(GameWorld::FrameSeconds);
            const Melee& blade = Blade(host);
            Vec3 tip = blade.object.Find("Model")->ToWorld(Vec3::Forward * blade.Mesh()->GetBounds().max.z);
            farthest = std::max(farthest, tip.z);
        }
        return farthest;
    };
    EXPECT_GT(reach(2), reach(5) + 0.2f);
}

TEST_F(MeleeTest, GoOnAsLongAsTheButtonIsHeld) {
    Stand(host, {0, Standing, 0});
    Stand(guest, {0, Standing, 1.5f});
    Arm("knife", host);
    int before = Me(guest).Vitals()->Health();
    Swing(host, 0.02f);
    int once = before - Me(guest).Vitals()->Health();
    EXPECT_GT(once, 0);
    Swing(host, 1.3f);
    EXPECT_GE(before - Me(guest).Vitals()->Health(), 4 * once);
}

TEST_F(MeleeTest, ToolsForBothHandsStrikeWithEachInTurn) {
    Arm("boxinggloves", host);
    auto reach = [&](GameWorld& world, const char* glove) {
        return Blade(world).object.FindBelow(glove)->LocalPosition().z;
    };
    for (bool right : {true, false, true}) {
        Blade(host).PrimaryInput({});
        host.Run(0.14f);
        Blade(host).PrimaryInputCancel({});
        for (GameWorld* world : {&host, &guest}) {
            float ahead = reach(*world, "Glove_R") - reach(*world, "Glove_L");
            EXPECT_GT(right ? ahead : -ahead, 0.15f);
        }
        host.Run(1);
    }
}

TEST_F(MeleeTest, SharpnessGrowsAndIsRemembered) {
    Arm("knife", host);
    int damage = Blade(host).GetCurSharpness().Damage;
    Blade(host).UpgradeSharpness();
    EXPECT_GT(Blade(host).GetCurSharpness().Damage, damage);
    SavedItem saved = Item::ItemToSavedItem(0, &Blade(host));
    Item* again = ItemManager::SpawnSavedItem(saved, {0, Floor + 1, 5}, Quat());
    EXPECT_EQ(static_cast<Melee*>(again)->SharpnessIndex(), 1);
    while (Blade(host).GetNextSharpnessUpgrade(255)) Blade(host).UpgradeSharpness();
    int last = Blade(host).SharpnessIndex();
    Blade(host).UpgradeSharpness();
    EXPECT_EQ(Blade(host).SharpnessIndex(), last);
}
