#include "core/ConnectionManager.h"
#include "core/Server.h"
#include "engine/math/Random.h"
#include "engine/net/BadLink.h"
#include "items/ItemExtraRigidbody.h"
#include "items/ItemTest.h"

// Three players, one of them with a bad connection, grab the same few items, throw them at each other and change their
// minds. When all is quiet again, everyone must see the same, and every item must still be usable.
class Storm : public testing::TestWithParam<uint64_t> {
protected:
    static constexpr int Things = 8;
    static constexpr float Reach = 4;

    GameWorld host, near, far;
    GameWorld* worlds[3] = {&host, &near, &far};
    Random random{GetParam()};
    std::unique_ptr<BadLink> link;
    std::vector<uint32_t> things;

    void Run(float seconds) {
        RunUntil(
            host, [] { return false; }, seconds);
    }
    bool RunUntil(GameWorld& world, const std::function<bool()>& condition, float seconds) {
        return world.Until(
            [&] {
                link->Pass();
                return condition();
            },
            seconds);
    }

    void SetUp() override {
        host.Host();
        ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
        OnlineIslandManager::TpToSpecificIsland(5);
        ASSERT_TRUE(host.Until([] { return Scenes::Find("DevIsland"); }));
        auto port = static_cast<uint16_t>(ConnectionManager::Instance->Port);
        link = std::make_unique<BadLink>(port, BadLink::Weather{}, GetParam());
        far.Enter();
        ConnectionManager::Instance->Port = link->Port();
        far.Join();
        near.Join();
        Run(5);
        for (int i = 0; i < 3; i++) {
            worlds[i]->Enter();
            ASSERT_TRUE(*Player::LocalPlayer && PlayerManager::Players->size() == 3);
            Vec3 place{static_cast<float>(i * 2 - 2), ItemTest::Floor + 1, 0};
            Player::LocalPlayer->LocalTeleport(place, 0, true);
        }
        host.Enter();
        for (int i = 0; i < Things; i++) {
            const char* kind = i % 2 ? "bottle" : "tiedcoconuts"; // this item has two bodies
            Vec3 place{static_cast<float>(i % 4) * 0.7f - 1, ItemTest::Floor + 0.5f,
                       1 + static_cast<float>(i / 4)};
            things.push_back(ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), place, Quat())->NetId());
        }
        Run(2);
    }

    // A random action that a player could do now.
    void Act(GameWorld& world) {
        Player& me = ItemTest::Me(world);
        Item* held = me.Holding()->HeldItem();
        Item* item = ItemTest::Find(world, things[random.Int(0, Things)]);
        int slot = random.Int(-1, 3);
        switch (random.Int(0, 4)) {
        case 0:
        case 1:
            if (!item->object.IsActive() || item->Holder() || item->SyncedHolder())
                break; // nobody can take this item now
            if (Distance(item->object.Position(), me.Position()) < Reach) item->PickUp(&me, true, true);
            break;
        case 2:
            if (held) held->Drop(true, random.InUnitSphere() * 4);
            break;
        case 3:
            me.Inventory()->LocalTrySelectSlot(slot);
            break;
        }
    }

    // Waits for an answer to a new message; then all earlier messages have arrived, too. That can take long, because
    // lost messages are sent again in real time.
    void HearBack(GameWorld& world) {
        Player& me = ItemTest::Me(world);
        Server::Instance->SetIsAfk(&me, true, false);
        EXPECT_TRUE(RunUntil(
            world, [&] { return me.IsAfk(); }, 3000));
    }

    void ExpectSame(uint32_t id) {
        const Item* truth = ItemTest::Find(host, id);
        ASSERT_TRUE(truth);
        uint32_t holder = ItemTest::HolderOf(host, id);
        bool isAway = truth->IsInInventory();
        std::vector<Vec3> places;
        for (const Ref<ItemExtraRigidbody>& part : truth->ExtraRigs())
            places.push_back(part->object.Position());
        int simulators = 0;
        for (GameWorld* world : worlds) {
            Item* item = ItemTest::Find(*world, id);
            EXPECT_EQ(ItemTest::HolderOf(*world, id), holder);
            EXPECT_EQ(item->SyncedHolder() ? item->SyncedHolder()->Owner().id : 0, holder);
            EXPECT_EQ(item->IsInInventory(), isAway);
            EXPECT_EQ(item->object.IsActive(), !isAway);
            for (size_t i = 0; i < places.size(); i++)
                EXPECT_TRUE(isAway || Distance(item->ExtraRigs()[i]->object.Position(), places[i]) < 0.05f)
                    << item->object.Name() << ", body " << i << ", "
                    << Distance(item->ExtraRigs()[i]->object.Position(), places[i]) << " m apart";
            EXPECT_EQ(ItemTest::InHandOf(*world, holder) == item, holder && !isAway);
            simulators += item->RigidbodySync()->IsSimulatedLocal();
        }
        EXPECT_EQ(simulators, 1);
    }
};

TEST_P(Storm, EveryoneSeesTheSameAfterwards) {
    link->weather = {.loss = 0.1f, .echo = 0.05f, .maxDelay = 6};
    for (int i = 0; i < 300; i++) {
        Act(*worlds[random.Int(0, 3)]);
        if (random.Chance(0.6f)) Run(GameWorld::FrameSeconds * static_cast<float>(random.Int(1, 8)));
    }
    link->weather = {};
    for (GameWorld* world : worlds) HearBack(*world);
    Run(8);
    for (uint32_t id : things) ExpectSame(id);
    // No item is lost: a player with a free slot can take each one.
    for (uint32_t id : things) {
        if (ItemTest::HolderOf(near, id) || !ItemTest::Me(near).Inventory()->CanStorePickup()) continue;
        Vec3 place = ItemTest::Find(near, id)->object.Position();
        ItemTest::Me(near).LocalTeleport(place + Vec3::Up, 0, true);
        Run(0.2f);
        ItemTest::Take(near, id);
        Run(1);
        EXPECT_EQ(ItemTest::HolderOf(far, id), ItemTest::Me(near).Owner().id);
    }
}
INSTANTIATE_TEST_SUITE_P(, Storm, testing::Range<uint64_t>(1, 5));
