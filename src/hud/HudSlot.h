#pragma once
#include "engine/ui/Control.h"

class InventoryMeshIcon;

// A control beside or in the inventory bar, with a picture of what it stands for.
class HudSlot : public Control {
    COMPONENT(HudSlot, Control)
public:
    // A finger acts at once, not when it is lifted.
    void OnPress(const PointerEvent&) override { Use(); }

protected:
    void OnClick(const PointerEvent&) override {}
    void OnCreate() override;

    Ref<Object> _picture;
    Ref<InventoryMeshIcon> _icon;
};
