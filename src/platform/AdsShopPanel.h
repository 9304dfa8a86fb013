#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;

// Small gifts for looking at an ad, for who plays alone. Part of the HUD.
class AdsShopPanel : public Component {
    COMPONENT(AdsShopPanel, Component)
public:
    static bool IsVisible();
    static void Toggle();
    static bool Close(); // false when it isn't open

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<AdsShopPanel>> _instance;

    Ref<Object> _panelRoot;
    Ref<Button> _closeButton;
};
