#pragma once
#include "GameFramework/UI/UIItem.h"

class Label;
class Picture;
class Sprite;
struct PayItemSO;

// A row of the IAPShopPage: one thing for sale.
class IAPPayItem : public GameFramework::UIItem<IAPPayItem, const PayItemSO*> {
    COMPONENT(IAPPayItem, UIItem)
public:
    void SetInfo(const PayItemSO* const& item) override;

protected:
    void OnInit() override { payButton->OnClicked.Add(this, &IAPPayItem::OnItemClick); }
    void OnItemClick() override;

private:
    Ref<Label> nameText, moneyText;
    Ref<Button> payButton;
    Ref<Picture> _icon;
    Ref<Object> _adTag;
    Sprite *_gold = nullptr, *_gems = nullptr;
};
