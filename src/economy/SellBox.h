#pragma once
#include "economy/WorthBox.h"

// A box that pays for the items in it and removes them.
class SellBox : public WorthBox {
    COMPONENT(SellBox, WorthBox)
protected:
    void OnTriggerStay(Collider& collider) override;
};
