#include "economy/casino/SlotMachineManager.h"
#include "GameFramework/Chance.h"
#include "GameFramework/ListExtension.h"
#include "core/SaveManager.h"
#include "economy/casino/SlotMachine.h"
#include "effects/ItemSkin.h"
#include "player/Player.h"

FIELDS(SlotMachineManager)

static size_t RandomBelow(size_t end) { return static_cast<size_t>(Chance->Int(0, static_cast<int>(end))); }

SlotRoll SlotMachineManager::Draw() const {
    std::vector<Rarity> rarities(PrizeCount, Rarity::Common);
    rarities[0] = Rarity::Legendary;
    rarities[1] = rarities[2] = Rarity::Rare;
    ListExtension::Shuffle(rarities);

    std::vector<uint8_t> items = object.Get<SlotMachine>()->AvailableItems();
    SlotRoll roll{.rolled = static_cast<uint8_t>(RandomBelow(PrizeCount))};
    for (Rarity rarity : rarities) {
        uint8_t item = items[RandomBelow(items.size())];
        roll.prizes.push_back({item, SlotPrize::SkinsOf(item)->GetRandomSkinIndex(rarity)});
    }
    if (!*_cheat || !(*_cheat)->Exists()) return roll;
    // The developers' prize takes the place of one that is as rare.
    if (auto place = std::ranges::find(rarities, (*_cheat)->Skin().rarity); place != rarities.end()) {
        roll.rolled = static_cast<uint8_t>(place - rarities.begin());
        roll.prizes[roll.rolled] = **_cheat;
    }
    return roll;
}

void SlotMachineManager::RollRandom(Player& roller) {
    if (!IsServer()) return;
    SlotRoll roll = Draw();
    SendRoll(&roller, roll);
    // The host's machine starts at once, so that it refuses another roll until this one has ended.
    ReceiveRoll(&roller, roll);
}

void SlotMachineManager::ReceiveRoll(Ref<Player> roller, SlotRoll roll) {
    bool isWhole = roll.prizes.size() == PrizeCount && roll.rolled < PrizeCount;
    if (!isWhole || !std::all_of(roll.prizes.begin(), roll.prizes.end(),
                                 [](const SlotPrize& prize) { return prize.Exists(); }))
        return;
    // The player gets the skin now, because the player may leave before the reel stops.
    if (roller && roller->IsOwner()) SaveManager::UnlockLotterySkin(roll.Won().item, roll.Won().skin);
    object.Get<SlotMachine>()->Roll(roller, roll);
}
