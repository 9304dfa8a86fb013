#include "economy/casino/SlotMachineManager.h"
#include "core/GameInfo.h"
#include "core/SaveManager.h"
#include "economy/casino/MachineSlot.h"
#include "economy/casino/SlotMachine.h"
#include "items/Item.h"
#include "items/ItemSkin.h"
#include "player/Player.h"

FIELDS(SlotMachineManager)

std::vector<Item*> SlotMachineManager::AvailableItems() {
    std::vector<Item*> items = GameInfo::GetAllSpawnables();
    std::erase_if(items, [](const Item* item) { return !item->SkinPreset(); });
    return items;
}

void SlotMachineManager::SetCheatSkin(const Item& item, uint8_t skinIndex) {
    _cheat = SlotPrize{item.ID(), skinIndex};
}

static size_t RandomBelow(size_t end) {
    return static_cast<size_t>(GameInfo::Random->Int(0, static_cast<int>(end)));
}

SlotRoll SlotMachineManager::Draw() {
    std::vector<Rarity> rarities(PrizeCount, Rarity::Common);
    rarities[0] = Rarity::Legendary;
    rarities[1] = rarities[2] = Rarity::Rare;
    for (size_t i = PrizeCount - 1; i > 0; i--) std::swap(rarities[i], rarities[RandomBelow(i + 1)]);

    std::vector<Item*> items = AvailableItems();
    SlotRoll roll{.rolled = static_cast<uint8_t>(RandomBelow(PrizeCount))};
    for (Rarity rarity : rarities) {
        const Item& item = *items[RandomBelow(items.size())];
        roll.prizes.push_back({item.ID(), item.SkinPreset()->GetRandomSkinIndex(rarity)});
    }
    if (_cheat && MachineSlot::CanShow(**_cheat)) roll.prizes[roll.rolled] = **_cheat;
    return roll;
}

void SlotMachineManager::RollRandom(Player& roller) {
    if (!IsServer()) return;
    SlotRoll roll = Draw();
    SendRoll(&roller, roll);
    ReceiveRoll(&roller, roll); // at once, for a second one must wait for its end
}

void SlotMachineManager::ReceiveRoll(Ref<Player> roller, SlotRoll roll) {
    bool isWhole = roll.prizes.size() == PrizeCount && roll.rolled < PrizeCount;
    if (!isWhole || !std::all_of(roll.prizes.begin(), roll.prizes.end(), MachineSlot::CanShow)) return;
    // Whoever has paid may be gone before the reel stands still, but not without his prize.
    if (roller && roller->IsOwner()) SaveManager::UnlockLotterySkin(roll.Won().item, roll.Won().skin);
    object.Get<SlotMachine>()->Roll(roller, roll);
}
