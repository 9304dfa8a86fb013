#pragma once
#include "engine/scene/Component.h"

class BaitSlot;
class InventorySlot;
class Item;
class Label;
class SkinSlot;
class Template;
class Weapon;

// Shows what the player carries, slot by slot.
class InventoryBar : public Component {
    COMPONENT(InventoryBar, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowRounds(const Weapon* gun);
    void Fit();

    Template* _slotTemplate = nullptr;
    Ref<BaitSlot> _baitSlot; // there while a rod is in the hands
    Ref<SkinSlot> _skinSlot; // there while the player has several skins for what is in them
    Ref<Object> _roundsCard; // there while a gun is in the hands
    Ref<Label> _roundsText;
    std::vector<Ref<InventorySlot>> _slots;
    Ref<Item> _held;
    int _rounds = -1, _mostRounds = -1; // as shown
};
