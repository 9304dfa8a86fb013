#pragma once
#include "engine/scene/Component.h"

class BaitSlot;
class InventorySlot;
class Item;
class SkinSlot;
class Template;

// Shows what the player carries, slot by slot.
class InventoryBar : public Component {
    COMPONENT(InventoryBar, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Fit();

    Template* _slotTemplate = nullptr;
    Ref<BaitSlot> _baitSlot; // there while a rod is in the hands
    Ref<SkinSlot> _skinSlot; // there while the player has several skins for what is in them
    std::vector<Ref<InventorySlot>> _slots;
    Ref<Item> _held;
};
