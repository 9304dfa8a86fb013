#pragma once
#include "items/Item.h"

class RadarUI;

// A map to hold in the hands. It shows where friends and islands are.
class Map : public Item {
    COMPONENT(Map, Item)
public:
    Vec3 HeldPos() const override;
    HeldUses Uses() const override;
    void OnPickUp() override;
    void OnDrop() override;
    void PrimaryInput(const InputContext&) override;
    void PrimaryInputCancel(const InputContext&) override;
    void SecondaryInput(const InputContext&) override;
    void SecondaryInputCanceled(const InputContext&) override;

private:
    Ref<RadarUI> _radar;
};
