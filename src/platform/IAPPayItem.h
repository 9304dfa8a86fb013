#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;
class Picture;
class Sprite;
struct PayItemSO;

// One of the things for sale.
class IAPPayItem : public Component {
    COMPONENT(IAPPayItem, Component)
public:
    void Show(const PayItemSO& item);

protected:
    void OnCreate() override;

private:
    void ClickPay();

    Ref<Label> nameText, moneyText;
    Ref<Button> payButton;
    Ref<Picture> _icon;
    Ref<Object> _adTag;
    Sprite *_gold = nullptr, *_gems = nullptr;

    const PayItemSO* ItemSO = nullptr;
};
