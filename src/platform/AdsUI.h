#pragma once
#include "engine/scene/Component.h"

class BuffInfoItem;
class Button;
class Toggle;

// What play offers for looking at an ad, each as long as it helps, and how long the favours last that it gave; beside them
// the switch for aiming. Part of the HUD.
class AdsUI : public Component {
    COMPONENT(AdsUI, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdateQuickSaleOffer(bool mayOffer);

    Ref<Button> AddTimeButton_Normal, RecoverHpButton, QuickSaleButton, SlotUnlockButton, InvincibilityButton;
    Ref<Button> SaleButton; // sells what is in the hands, wherever the player is
    Ref<Toggle> _autoAimToggle;
    std::vector<Ref<BuffInfoItem>> _buffInfoItems;

    bool _quickSaleOfferActive = false;
    double _quickSaleOfferExpireAt = 0, _quickSaleCooldownUntil = 0; // real time
};
