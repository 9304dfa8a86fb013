#pragma once
#include "GameFramework/UI/UIBase.h"

// Small gifts for looking at an ad, for players who play alone.
class AdsShopPanel : public GameFramework::UIBase {
    COMPONENT(AdsShopPanel, UIBase)
public:
    static void Toggle(); // tells the player if the shop is closed

protected:
    void OnCreate() override;

private:
    Ref<Button> _closeButton;
};
