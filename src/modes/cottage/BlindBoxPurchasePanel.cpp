#include "modes/cottage/BlindBoxPurchasePanel.h"
#include "GameFramework/SoundManager.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "modes/cottage/PlacementFurnitureRewardService.h"
#include "platform/GameDataStatic.h"
#include "texts/LocalizationManager.h"

FIELDS(BlindBoxPurchasePanel, _buyButton, _closeButton, _buyButtonLabel, _goldText, _price)

static constexpr std::string_view Pool = "default";

int BlindBoxPurchasePanel::Cost() const { return ToInt(std::ceil(_price)); }

bool BlindBoxPurchasePanel::HasEnoughGold() const {
    return GameDataStatic::GetPlayerStates(StatesType::gold) >= Cost();
}

void BlindBoxPurchasePanel::OnCreate() {
    SetCloseBtn(*_closeButton);
    _buyButton->OnClicked.Add(this, &BlindBoxPurchasePanel::OnBuyClicked);
}

void BlindBoxPurchasePanel::RefreshBuyLabel() {
    std::string price = Format("${0:0.##}", _price);
    if (!HasEnoughGold()) price = Format("<color=red>{}</color>", price);
    _buyButtonLabel->SetText(Format("{}<br>{}", LocalizationManager::Text("BuyBlindBox"), price));
    _goldText->SetText(std::to_string(GameDataStatic::GetPlayerStates(StatesType::gold)));
}

void BlindBoxPurchasePanel::OnBuyClicked() {
    auto refuse = [](std::string_view why) {
        GameFramework::SoundManager::PlayError();
        SecondTipUI::Show(LocalizationManager::Text(why));
    };
    if (!PlacementFurnitureRewardService::CanGrantRandom(Pool)) return refuse("AllFurnitureOwned");
    if (!HasEnoughGold()) {
        RefreshBuyLabel();
        return refuse("NotEnoughGold");
    }
    GameDataStatic::ReducePlayerStat(StatesType::gold, Cost());
    PlacementFurnitureRewardService::GrantRandom(Pool);
    GameFramework::UIManager::Close(this);
}
