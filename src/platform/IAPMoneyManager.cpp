#include "platform/IAPMoneyManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "platform/CloudStatic.h"
#include "platform/IAPManager.h"
#include "texts/LocalizationManager.h"

bool IAPMoneyManager::SubtractGems(int amount) {
    if (GameDataStatic::GetPlayerStates(StatesType::gem) < amount) {
        SecondTipUI::Show(LocalizationManager::Text("NotEnoughGems"));
        return false;
    }
    GameDataStatic::ReducePlayerStat(StatesType::gem, amount);
    return true;
}

void IAPMoneyManager::UpdateReward(const PayItemSO& item) {
    LogInfo("{} gives {}", item.PayProductID, item.RewardValue);
    GameDataStatic::AddPlayerStat(item.RewardType, item.RewardValue);
    CloudStatic::SendEvent("UpdateReward", "UpdateReward",
                           Format("{}: {}", item.PayProductID, item.RewardValue));
    const char* tip = item.RewardType == StatesType::gold ? "GoldReceived" : "GemsReceived";
    SecondTipUI::Show(Format(LocalizationManager::Text(tip), item.RewardValue));
}
