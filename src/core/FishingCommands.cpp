#include "core/FishingCommands.h"
#include "core/PlayerCommands.h"
#include "fishing/Bait.h"
#include "fishing/FishingRod.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"

void FishingCommands::UpdateBaitPosAndLineLength(Ref<FishingRod> rod, Vec3 baitPos, int curLineLengthMulti,
                                                 float curBaitForce) {
    if (PlayerCommands::IsInWorld(baitPos))
        rod->ReceiveBaitPosAndLineLength.Unreliable(baitPos, curLineLengthMulti, curBaitForce);
}

void FishingCommands::UpdateRodPullBack(Ref<FishingRod> rod, float rot, bool additionalState) {
    rod->ReceiveRodPullBack.Unreliable(rot, additionalState);
}

void FishingCommands::ReleaseItemFromBait(Ref<FishingRod> rod) { rod->ServerReleaseItem(); }

// The bait can't be changed while something hangs on it.
void FishingCommands::ChangeBait(Ref<Player> player, uint8_t to) {
    const FishingRod* rod = FishingRod::HeldBy(*player);
    if (!rod || !rod->Bait()->ServerItemOnBait()) player->Inventory()->ServerSetCurBait(to);
}
