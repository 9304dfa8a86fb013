#include "core/SenderRules.h"
#include "engine/scene/Template.h"
#include "items/ItemTest.h"

namespace {
// An item with requests of its own.
class Whistle : public Item {
    COMPONENT(Whistle, Item)
public:
    int blows = 0;
    ServerCall<> Blow{this, 2, From::ItsHolder, &Whistle::HandleBlow};
    ServerCall<Ref<Item>> BlowAt{this, 3, From::ItsHolder, &Whistle::HandleBlowAt};

    static Whistle* Spawn(Vec3 position) {
        static const AssetFile file{
            "Test/Whistle", "Test/Whistle.object.json",
            R"({"base": "Core/Thing", "components": {"Whistle": {"_mesh": "Models/Bottle"}}})"};
        auto* plan = static_cast<Template*>(Template::Kind.load(file).release());
        plan = Assets::Add("Test/Whistle", std::unique_ptr<Template>(plan));
        return static_cast<Whistle*>(ItemManager::SpawnNewItem(plan->Get<Item>(), position, Quat()));
    }

private:
    void HandleBlow() { blows++; }
    void HandleBlowAt(Ref<Item>) { blows++; }
};
} // namespace
FIELDS(Whistle)

TEST_F(ItemTest, OnlyItsHolderSendsAnItemsOwnRequests) {
    uint32_t bottle = Place("bottle", Near);
    host.Enter();
    const Whistle& whistle = *Whistle::Spawn(Near + Vec3::Right);
    uint32_t id = whistle.NetId();
    host.Run(1);
    auto blowsOfGuest = [&] {
        int before = whistle.blows;
        auto& own = static_cast<Whistle&>(*Find(guest, id));
        own.Blow();
        own.BlowAt(Find(guest, bottle)); // having the bottle gives no right to the whistle
        host.Run(0.2f);
        return whistle.blows - before;
    };
    Take(guest, bottle);
    host.Run(0.2f);
    EXPECT_EQ(blowsOfGuest(), 0) << "nobody holds it";
    Take(host, id);
    host.Run(0.2f);
    EXPECT_EQ(blowsOfGuest(), 0) << "the host holds it";
    Find(host, id)->Drop(true);
    host.Run(0.2f);
    Take(guest, id);
    host.Run(0.2f);
    EXPECT_EQ(blowsOfGuest(), 2);
}
