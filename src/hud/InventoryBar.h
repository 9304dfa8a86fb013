#pragma once
#include "engine/scene/Component.h"

class BaitSlot;
class InventorySlot;
class Item;
class Label;
class Player;
class SkinSlot;
class Template;
class Weapon;

// Shows what the player carries, slot by slot.
class InventoryBar : public Component {
    COMPONENT(InventoryBar, Component)
public:
    // Units. However many slots there are, they lie below this height, and leave this room on both sides for thumbs.
    static constexpr float Height = 144, ThumbRoom = 370;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowBait(const Player& player);
    void ShowSkin(const Item* held);
    void ShowRounds(const Weapon* gun);
    void Fit();

    Template* _slotTemplate = nullptr;
    Ref<BaitSlot> _baitSlot; // shown where one can fish
    Ref<SkinSlot> _skinSlot; // shown while the player has several skins for the held item or the boat
    Ref<Object> _roundsCard; // shown while the player holds a gun
    Ref<Label> _roundsText;
    std::vector<Ref<InventorySlot>> _slots;
    Ref<const Component> _skinOwner;    // that the slot was last shown or hidden for
    int _rounds = -1, _mostRounds = -1; // the numbers that are shown
};
