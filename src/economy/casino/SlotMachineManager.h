#pragma once
#include "economy/casino/SlotPrize.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include <optional>

class Player;

// Decides what the slot machine gives; only the host does that. Of ten prizes one is legendary, two are rare and the
// others common, and all ten have the same chance. Everyone sees the same reel.
class SlotMachineManager : public NetComponent {
    COMPONENT(SlotMachineManager, NetComponent)
public:
    static constexpr int PrizeCount = 10;

    // ---- Host only
    SlotRoll Draw() const;
    void RollRandom(Player& roller);
    // For developers: all later rolls win this prize. A default skin can't be won.
    static void SetCheatSkin(SlotPrize prize) { _cheat = prize; }

private:
    void ReceiveRoll(Ref<Player> roller, SlotRoll roll);
    ObserverCall<Ref<Player>, SlotRoll> SendRoll{
        this, 0, &SlotMachineManager::ReceiveRoll, {.skipHost = true}};

    static inline Static<std::optional<SlotPrize>> _cheat;
};
