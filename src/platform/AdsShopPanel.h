#pragma once
#include "GameFramework/UI/UIBase.h"

// A shop where players who play alone get small gifts for watching ads.
class AdsShopPanel : public GameFramework::UIBase {
    COMPONENT(AdsShopPanel, UIBase)
public:
    static void Toggle(); // tells the player if there are no ads at the moment

protected:
    void OnCreate() override;

private:
    Ref<Button> _closeButton;
};
