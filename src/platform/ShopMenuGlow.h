#pragma once
#include "engine/scene/Component.h"

// Shines behind the shop's button while a gift waits there.
class ShopMenuGlow : public Component {
    COMPONENT(ShopMenuGlow, Component)
protected:
    void OnFrame() override;

private:
    Ref<Object> glow;
};
