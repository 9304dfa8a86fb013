#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/net/Connection.h"

class FishingRod;
class Player;

// The host's answers to what clients ask about rods and bait.
class FishingCommands {
public:
    // How the holder's rod and bait are, for everyone to see.
    static void UpdateBaitPosAndLineLength(Connection sender, Ref<FishingRod> rod, Vec3 baitPos,
                                           int curLineLengthMulti, float curBaitForce);
    static void UpdateRodPullBack(Connection sender, Ref<FishingRod> rod, float rot, bool additionalState);

    static void ReleaseItemFromBait(Connection sender, Ref<FishingRod> rod);
    static void ChangeBait(Connection sender, Ref<Player> player, uint8_t to);
};
