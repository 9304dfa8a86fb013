#include "platform/IAPShopPage.h"
#include "GameFramework/UI/UIUtils.h"
#include "engine/ui/Label.h"
#include "platform/IAPManager.h"
#include "platform/IAPPayItem.h"
#include "platform/WebPayManager.h"

FIELDS(IAPShopPage, _rowTemplate, _rows, _goldText, _gemText)

void IAPShopPage::OnEnable() {
    std::vector<const PayItemSO*> offered;
    for (const PayItemSO& item : IAPManager::PayItemSOList())
        if (item.costType != CostType::Pay || WebPayManager::IsAvailable()) offered.push_back(&item);
    GameFramework::UIUtils::LoadItems(_rowTemplate, *_rows, _items, offered);
}

static void ShowStat(StatesType type, const Ref<Label>& label, int& shown) {
    int now = GameDataStatic::GetPlayerStates(type);
    if (std::exchange(shown, now) != now) label->SetText(std::to_string(now));
}

void IAPShopPage::OnFrame() {
    ShowStat(StatesType::gold, _goldText, _shownGold);
    ShowStat(StatesType::gem, _gemText, _shownGems);
}
