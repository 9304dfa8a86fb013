#include "platform/AdsShopPanel.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "engine/ui/Control.h"
#include "platform/AdsManager.h"
#include "player/InputBlock.h"
#include "texts/LocalizationManager.h"

FIELDS(AdsShopPanel, _panelRoot, _closeButton)

static InputBlock shopping(&AdsShopPanel::IsVisible);

void AdsShopPanel::OnCreate() {
    _instance = this;
    _closeButton->OnClicked.Add(this, [] { Close(); });
}

void AdsShopPanel::Toggle() {
    if (Close() || !_instance) return;
    if (!AdsFeatures::Enabled()) return SecondTipUI::Show(LocalizationManager::Text("ShopClosed"));
    _instance->_panelRoot->SetActive(true);
}

bool AdsShopPanel::IsVisible() { return _instance && _instance->_panelRoot->IsActive(); }

bool AdsShopPanel::Close() {
    if (!IsVisible()) return false;
    _instance->_panelRoot->SetActive(false);
    return true;
}
