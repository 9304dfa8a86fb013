#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"

class FishingRod;
class Player;

// The host's answers to what clients ask about rods and bait.
class FishingCommands {
public:
    // Tells everyone the state of the holder's rod and bait.
    static void UpdateBaitPosAndLineLength(Ref<FishingRod> rod, Vec3 baitPos, int curLineLengthMulti,
                                           float curBaitForce);
    static void UpdateRodPullBack(Ref<FishingRod> rod, float rot, bool additionalState);

    static void ReleaseItemFromBait(Ref<FishingRod> rod);
    static void ChangeBait(Ref<Player> player, uint8_t to);
};
