#pragma once
#include "GameFramework/UI/UIBase.h"

class Button;
class Label;

// Sells boxes with a random piece of furniture that the player doesn't have yet.
class BlindBoxPurchasePanel : public GameFramework::UIBase {
    COMPONENT(BlindBoxPurchasePanel, UIBase)
public:
    void OnBuyClicked();

protected:
    void OnCreate() override;
    void OnEnable() override { RefreshBuyLabel(); }

private:
    int Cost() const;
    bool HasEnoughGold() const;
    void RefreshBuyLabel();

    Ref<Button> _buyButton, _closeButton;
    Ref<Label> _buyButtonLabel, _goldText;
    float _price = 10;
};
