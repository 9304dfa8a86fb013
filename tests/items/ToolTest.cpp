#include "items/Tool.h"
#include "core/Server.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "items/ItemTest.h"
#include "player/PlayerCamera.h"
#include "player/PlayerHands.h"

struct ToolTest : ItemTest {
    // The tool's place relative to the eyes of the host's player, as this game sees it.
    Vec3 InView(GameWorld& world, uint32_t tool) {
        Item* item = Find(world, tool);
        return item->Holder()->CamObject()->ToLocal(item->object.Position());
    }
};

TEST_F(ToolTest, IsCarriedBeforeTheEyesAndSwingsThereOnEveryPeer) {
    uint32_t axe = Place("fireaxe", {1, Floor + 0.5f, 1});
    Take(host, axe);
    host.Run(1);
    Vec3 rest = InView(host, axe), seen = InView(guest, axe);
    EXPECT_LT(rest.Length(), 1);
    // Others see the tool a little lower, in the hand of the player's figure.
    EXPECT_LT(Distance(seen, rest), 0.3f);
    EXPECT_EQ(Find(host, axe)->Get<Collider>()->IsEnabled(), false);

    float lag = 0, seenLag = 0;
    for (int i = 0; i < 25; i++) {
        Me(host).Camera()->AddTouchLook({4, 0});
        host.Run(GameWorld::FrameSeconds);
        lag = std::min(lag, InView(host, axe).x - rest.x);
        seenLag = std::min(seenLag, InView(guest, axe).x - seen.x);
    }
    EXPECT_LT(lag, -0.02f);
    EXPECT_LT(seenLag, -0.02f);
    host.Run(1);
    EXPECT_LT(Distance(InView(host, axe), rest), 0.01f);

    guest.Enter(); // the guest doesn't hold the tool, so this is refused
    Server::Instance->UpdateHeldToolPosRot(Find(guest, axe)->Get<Tool>(), {0, 2, 0}, {});
    host.Run(0.5f);
    EXPECT_LT(Distance(InView(guest, axe), seen), 0.05f);
}

TEST_F(ToolTest, FallsFromWhereItWasSeenAndLiesThereForEveryone) {
    uint32_t axe = Place("fireaxe", {1, Floor + 0.5f, 1});
    Take(host, axe);
    host.Run(1);
    Vec3 held = Find(host, axe)->object.Position();
    Find(host, axe)->Drop(true);
    host.Run(GameWorld::FrameSeconds);
    EXPECT_LT(Distance(Find(host, axe)->object.Position(), held), 0.1f);
    host.Run(3);
    Vec3 lies = Find(host, axe)->object.Position();
    EXPECT_LT(lies.y, Floor + 0.3f);
    EXPECT_TRUE(Find(host, axe)->Rig()->IsAsleep());
    EXPECT_LT(Distance(Find(guest, axe)->object.Position(), lies), 0.05f);
}

TEST_F(ToolTest, HandsAreWhereItIsHeld) {
    struct {
        const char* kind;
        bool byBoth;
    } cases[] = {{"machete", false}, {"fireaxe", true}, {"crate", true}, {"pearl", false}};
    for (auto& [kind, byBoth] : cases) {
        uint32_t id = Place(kind, {1, Floor + 0.5f, 1});
        Take(host, id);
        host.Run(1);
        const PlayerHands& hands = *Me(host).Hands();
        Vec3 thing = Find(host, id)->object.Position();
        EXPECT_LT(Distance(hands.HandBone(true)->Position(), thing), 0.5f) << kind;
        EXPECT_EQ(hands.HoldAmount(true), 1) << kind;
        EXPECT_EQ(hands.HoldAmount(false), byBoth ? 1 : 0) << kind;

        Me(host).Hands()->SetThrowTimer(1);
        Find(host, id)->Drop(true, {0, 0, 12});
        host.Run(0.2f); // the hand can't follow the thrown item farther than the arm reaches
        EXPECT_LT(Distance(hands.HandBone(true)->Position(), Me(host).Eyes().position), 1.5f) << kind;
        host.Run(0.5f);
        EXPECT_EQ(hands.HoldAmount(true), 0) << kind;
    }
}

TEST_F(ToolTest, SmallThingsLieInTheHand) {
    uint32_t pearl = Place("pearl", {1, Floor + 0.5f, 1});
    Take(host, pearl);
    host.Run(1);
    const Object& hand = *Me(host).Hands()->HandBone(true);
    EXPECT_LT(hand.Up().y, -0.9f) << "the palm is above";
    Vec3 above = Find(host, pearl)->object.Position() - hand.Position();
    EXPECT_GT(above.y, 0.01f);
    EXPECT_LT(above.Length(), 0.12f); // not beyond the palm
}
