#pragma once
#include "items/Interactable.h"

class Item;

// A box that pays for the items in it and removes them. A player who uses the box throws the held item in.
class SellBox : public Interactable {
    COMPONENT(SellBox, Interactable)
public:
    // Why the item can't be sold; none if it can.
    static const std::string* ObstacleTo(const Item& item);

    void Hover() override;
    void Interact(Player* player) override;
    bool TakesDropped(const Item& item) const override { return !ObstacleTo(item); }

protected:
    void OnTriggerStay(Collider& collider) override;

private:
    Ref<Item> _offered; // the item that the shown text is about
    int _worth = 0;
};
