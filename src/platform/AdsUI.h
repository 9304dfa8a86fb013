#pragma once
#include "engine/scene/Component.h"

class BuffInfoItem;
class Button;
class Toggle;

// The rewards for looking at an ad that the player is offered during play, each while it is of use. Beside them stand the
// time that rewards still last, and the switch for the help with aiming. Part of the HUD.
class AdsUI : public Component {
    COMPONENT(AdsUI, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static bool UpdateBossOffer(bool mayOffer);
    void UpdateQuickSaleOffer(bool mayOffer);

    Ref<Button> AddTimeButton_Normal, RecoverHpButton, QuickSaleButton, SlotUnlockButton, InvincibilityButton;
    Ref<Button> SaleButton; // sells the catch in the player's hands, anywhere
    Ref<Toggle> _autoAimToggle;
    std::vector<Ref<BuffInfoItem>> _buffInfoItems;

    bool _quickSaleOfferActive = false;
    double _quickSaleOfferExpireAt = 0, _quickSaleCooldownUntil = 0; // real time
};
