#pragma once
#include "GameFramework/TurnList.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Mesh;
class MeshRenderer;

// Marks in the world where something was hit, which everyone can be shown: they face the view, grow and vanish. Those of
// kills look different and stay twice as long. There are so many; the oldest gives way.
class HitmarkerManager : public Component {
    COMPONENT(HitmarkerManager, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

    static void AddHitMarker(Vec3 pos, bool kill);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    struct HitMarker {
        Ref<MeshRenderer> renderer;
        float timer = 0; // what is left of its life: from 1, of a kill from 2
        bool isKill = false;
    };

    static inline Static<Ref<HitmarkerManager>> _instance;

    int _poolSize = 10;
    float _despawnDelay = 0.4f; // seconds
    float _size = 1;
    Curve _sizeCurve = Curve::Constant(1); // by what is left of its life, from 1 to 0
    Mesh* _hitMarkerModel = nullptr;
    Mesh* _hitMarkerKillModel = nullptr;

    TurnList<HitMarker> _hitMarkers;
};
