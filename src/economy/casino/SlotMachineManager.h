#pragma once
#include "economy/casino/SlotPrize.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Player;

// Draws what the slot machine gives. The host does that alone: of ten prizes one is legendary, two are rare and the
// others common, and each is won as often as the others. Everyone then sees the same reel.
class SlotMachineManager : public NetComponent {
    COMPONENT(SlotMachineManager, NetComponent)
public:
    static constexpr int PrizeCount = 10;

    static SlotRoll Draw();

    // ---- Host only
    void RollRandom(Player& roller);
    // What all later rolls win, for developers.
    static void SetCheatSkin(SlotPrize prize) { _cheat = prize; }

private:
    void ReceiveRoll(Ref<Player> roller, SlotRoll roll);
    ObserverCall<Ref<Player>, SlotRoll> SendRoll{
        this, 0, &SlotMachineManager::ReceiveRoll, {.skipHost = true}};

    static inline Static<std::optional<SlotPrize>> _cheat;
};
