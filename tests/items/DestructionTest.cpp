#include "items/ItemTest.h"

TEST_F(ItemTest, ThingsGoInTheirTimeAndLeaveNoHandFull) {
    struct Case {
        DestroyReason reason;
        float seconds;
    } cases[] = {{DestroyReason::Default, 0},         {DestroyReason::Water, 0.5f},
                 {DestroyReason::NPC, 0.25f},         {DestroyReason::Eating, 0.25f},
                 {DestroyReason::SlotMachine, 0.25f}, {DestroyReason::KilledByBoss, 0.25f},
                 {DestroyReason::Volcano, 2},         {DestroyReason::Immediate, 0}};
    for (auto [reason, seconds] : cases) {
        uint32_t id = Place("bottle", {0, Floor + 0.5f, 1});
        Take(guest, id);
        host.Run(0.5f);
        Find(host, id)->DestroyItem(reason);
        // Ignored, because the item is already being destroyed.
        Find(host, id)->DestroyItem(DestroyReason::Volcano);
        Take(guest, id);
        host.Run(seconds - 0.05f);
        EXPECT_TRUE(Find(host, id));
        host.Run(0.2f);
        for (GameWorld* world : {&host, &guest}) {
            EXPECT_EQ(Find(*world, id), nullptr);
            EXPECT_EQ(InHandOf(*world, Me(guest).Owner().id), nullptr);
        }
        EXPECT_EQ(Me(host).Inventory()->GetItem(0), nullptr);
    }
}

TEST_F(ItemTest, APileHoldsWhatSomeoneHad) {
    for (const char* kind : {"bottle", "shell", "driftwood"}) {
        Take(host, Place(kind, {0, Floor + 0.5f, 1}));
        host.Run(0.5f);
    }
    PlayerInventory& inventory = *Me(host).Inventory();
    Item *first = inventory.GetItem(0), *second = inventory.GetItem(1);
    inventory.ServerDropAll({5, 10, 0}, Quat());
    float height = first->ModelHeight();
    EXPECT_NEAR(first->object.Position().y, 10 + height, 0.01f);
    EXPECT_NEAR(second->object.Position().y, 10 + 2 * height + second->ModelHeight(), 0.01f);
    host.Run(2);
    for (GameWorld* world : {&host, &guest})
        for (const Item* item : {Find(*world, first->NetId()), Find(*world, second->NetId())}) {
            EXPECT_TRUE(item->object.IsActive());
            EXPECT_LT(Distance(item->object.Position(), {5, Floor, 0}), 2);
        }
}
