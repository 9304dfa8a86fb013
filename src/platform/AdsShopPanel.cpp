#include "platform/AdsShopPanel.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/UIManager.h"
#include "platform/AdsManager.h"
#include "player/InputBlock.h"
#include "texts/LocalizationManager.h"

using GameFramework::UIManager;

FIELDS(AdsShopPanel, _closeButton)

static InputBlock shopping(&UIManager::IsOpen<AdsShopPanel>);

void AdsShopPanel::Toggle() {
    if (!UIManager::IsOpen<AdsShopPanel>() && !AdsFeatures::Enabled())
        return SecondTipUI::Show(LocalizationManager::Text("ShopClosed"));
    UIManager::Toggle<AdsShopPanel>();
}
