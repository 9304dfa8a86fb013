#pragma once
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Item;
class Player;

// A skin of some kind of thing, by their numbers.
struct SlotPrize {
    uint8_t item = 0, skin = 0;
    auto Wire() { return std::tie(item, skin); }
};

// What stands on the reel, and where that will stop.
struct SlotRoll {
    std::vector<SlotPrize> prizes;
    uint8_t rolled = 0;
    const SlotPrize& Won() const { return prizes[rolled]; }
    auto Wire() { return std::tie(prizes, rolled); }
};

// Draws what the slot machine gives. The host does that alone: of ten prizes one is legendary, two are rare and the
// others common, and each is won as often as the others. Everyone then sees the same reel.
class SlotMachineManager : public NetComponent {
    COMPONENT(SlotMachineManager, NetComponent)
public:
    static constexpr int PrizeCount = 10;

    // All kinds of things that have skins.
    static std::vector<Item*> AvailableItems();
    static SlotRoll Draw();

    // ---- Host only
    void RollRandom(Player& roller);
    // What all later rolls win, for developers.
    static void SetCheatSkin(const Item& item, uint8_t skinIndex);

private:
    void ReceiveRoll(Ref<Player> roller, SlotRoll roll);
    ObserverCall<Ref<Player>, SlotRoll> SendRoll{
        this, 0, &SlotMachineManager::ReceiveRoll, {.skipHost = true}};

    static inline Static<std::optional<SlotPrize>> _cheat;
};
