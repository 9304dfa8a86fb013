#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;

// Sells boxes with a random piece of furniture that the player doesn't have yet.
class BlindBoxPurchasePanel : public Component {
    COMPONENT(BlindBoxPurchasePanel, Component)
public:
    void Open();
    void Close() { _window->SetActive(false); }
    void OnBuyClicked();

private:
    int Cost() const;
    bool HasEnoughGold() const;
    void RefreshBuyLabel();

    Ref<Object> _window;
    Ref<Label> _buyButtonLabel, _goldText;
    float _price = 10;
};
