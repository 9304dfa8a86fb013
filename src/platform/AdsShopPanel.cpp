#include "platform/AdsShopPanel.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/UIManager.h"
#include "engine/ui/Control.h"
#include "platform/AdsManager.h"
#include "texts/LocalizationManager.h"

using GameFramework::UIManager;

FIELDS(AdsShopPanel, _closeButton)

void AdsShopPanel::OnCreate() { SetCloseBtn(*_closeButton); }

void AdsShopPanel::Toggle() {
    if (!UIManager::IsOpen<AdsShopPanel>() && !AdsFeatures::Enabled())
        return SecondTipUI::Show(LocalizationManager::Text("ShopClosed"));
    UIManager::Toggle<AdsShopPanel>();
}
