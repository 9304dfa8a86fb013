#pragma once
#include "items/Interactable.h"

class GrillBox;
class Item;

// The place above a grill's bars. A player who uses it throws the held food there. Stands on a child of the grill.
class GrillInteractable : public Interactable {
    COMPONENT(GrillInteractable, Interactable)
public:
    void Hover() override;
    void Interact(Player* player) override;

private:
    bool CanGrill(const Item* held) const;

    Ref<GrillBox> _grill;
    Ref<Item> _offered; // the item that the shown text is about
    bool _canGrill = false;
};
