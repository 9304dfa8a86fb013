#include "core/FishingCommands.h"
#include "core/ItemCommands.h"
#include "core/PlayerCommands.h"
#include "fishing/Bait.h"
#include "fishing/FishingRod.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"

void FishingCommands::UpdateBaitPosAndLineLength(Connection sender, Ref<FishingRod> rod, Vec3 baitPos,
                                                 int curLineLengthMulti, float curBaitForce) {
    if (ItemCommands::MayUse(sender, rod) && PlayerCommands::IsInWorld(baitPos))
        rod->ReceiveBaitPosAndLineLength.Unreliable(baitPos, curLineLengthMulti, curBaitForce);
}

void FishingCommands::UpdateRodPullBack(Connection sender, Ref<FishingRod> rod, float rot,
                                        bool additionalState) {
    if (ItemCommands::MayUse(sender, rod)) rod->ReceiveRodPullBack.Unreliable(rot, additionalState);
}

void FishingCommands::ReleaseItemFromBait(Connection sender, Ref<FishingRod> rod) {
    if (ItemCommands::MayUse(sender, rod)) rod->ServerReleaseItem();
}

// Not while something hangs on the present one.
void FishingCommands::ChangeBait(Connection sender, Ref<Player> player, uint8_t to) {
    if (!PlayerCommands::MayActFor(sender, player)) return;
    const FishingRod* rod = FishingRod::HeldBy(*player);
    if (!rod || !rod->Bait()->ServerItemOnBait()) player->Inventory()->ServerSetCurBait(to);
}
