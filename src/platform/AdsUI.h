#pragma once
#include "engine/scene/Component.h"

class BuffInfoItem;
class Button;
class Toggle;

// Offers the player rewards for watching ads, each only while it helps. Also shows how long such rewards still last,
// and has the switch for aim assist. Part of the HUD.
class AdsUI : public Component {
    COMPONENT(AdsUI, Component)
public:
    // Whether the player is asked if the boss shall stay longer. Until the answer, the fight rests.
    static bool IsAskingForBossTime();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static bool UpdateBossOffer(bool mayOffer);
    void UpdateQuickSaleOffer(bool mayOffer);

    Ref<Button> AddTimeButton_Normal, RecoverHpButton, QuickSaleButton, SlotUnlockButton, InvincibilityButton;
    Ref<Button> SaleButton; // sells the fish in the player's hands, without a sell box
    Ref<Toggle> _autoAimToggle;
    std::vector<Ref<BuffInfoItem>> _buffInfoItems;

    bool _quickSaleOfferActive = false;
    double _quickSaleOfferExpireAt = 0, _quickSaleCooldownUntil = 0; // real time
};
