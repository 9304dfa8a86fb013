#pragma once
#include "engine/scene/Component.h"

class MeshRenderer;
struct SlotPrize;

// One place on the reel of the slot machine: a thing with a skin, on a plate whose color tells how rare that is.
class MachineSlot : public Component {
    COMPONENT(MachineSlot, Component)
public:
    void Show(const SlotPrize& prize);
    // Comes out to whoever has won it, and goes back.
    void PopOut();
    void PopIn();

protected:
    void OnCreate() override;

private:
    void GoTo(Vec3 place, float scale);

    Ref<MeshRenderer> _plate, _model;
    Vec3 _room{0.56f, 0.2f, 0.2f}; // for the thing, before the plate
    float _wonDistance = 0.28f, _wonScale = 1.5f;

    Vec3 _place;
};
