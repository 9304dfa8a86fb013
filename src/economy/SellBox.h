#pragma once
#include "economy/WorthBox.h"

// A box that pays for the items in it and removes them.
class SellBox : public WorthBox {
    COMPONENT(SellBox, WorthBox)
public:
    // Nobody sells an item without having read its price.
    bool TakesDropped(const Item& item) const override {
        return IsHovering() && WorthBox::TakesDropped(item);
    }

protected:
    void OnTriggerStay(Collider& collider) override;
};
