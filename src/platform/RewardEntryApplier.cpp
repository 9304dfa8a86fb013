#include "platform/RewardEntryApplier.h"
#include "engine/core/Log.h"
#include "platform/GameDataStatic.h"

static void ApplyCurrency(int currencyId, int amount) {
    if (currencyId != RewardEntryApplier::CurrencyIdGold)
        return LogWarning("[RewardEntryApplier] Unknown currency id {}.", currencyId);
    GameDataStatic::AddPlayerStat(StatesType::gold, amount);
}

void RewardEntryApplier::Apply(const RewardEntry& entry, int amount) {
    if (amount <= 0) return;
    switch (entry.type) {
    case RewardType::Currency:
        return ApplyCurrency(entry.id, amount);
    case RewardType::Item:
        return GameDataStatic::AddConsumable(entry.id, amount);
    case RewardType::Hero:
        return GameDataStatic::SetCharacterUnlocked(entry.id, true);
    default:
        LogWarning("[RewardEntryApplier] Unhandled reward type {}", static_cast<int>(entry.type));
    }
}
