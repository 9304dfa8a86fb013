#pragma once
#include "items/Interactable.h"

class Item;

// A box that pays for whatever lies in it, and takes it away. Who uses it with something in the hands throws that in.
class SellBox : public Interactable {
    COMPONENT(SellBox, Interactable)
public:
    // Why nobody pays for a thing; none when somebody does.
    static const std::string* ObstacleTo(const Item& item);

    void Hover() override;
    void Interact(Player* player) override;

protected:
    void OnTriggerStay(Collider& collider) override;

private:
    Ref<Item> _offered; // what it is said about
    int _worth = 0;
};
