#pragma once
#include "engine/scene/Component.h"

class InventorySlot;
class Template;

// Shows what the player carries, slot by slot.
class InventoryBar : public Component {
    COMPONENT(InventoryBar, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Template* _slotTemplate = nullptr;
    std::vector<Ref<InventorySlot>> _slots;
};
