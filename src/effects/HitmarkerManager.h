#pragma once
#include "GameFramework/TurnList.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Mesh;
class MeshRenderer;

// Marks in the world where something was hit. They face the camera, grow and vanish. Marks of kills look different and
// stay twice as long. They come from a pool; when it is empty, the oldest mark is reused.
class HitmarkerManager : public Component {
    COMPONENT(HitmarkerManager, Component)
public:
    static constexpr int LateOrder = 100; // after the camera has turned

    static void AddHitMarker(Vec3 pos, bool kill);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    struct HitMarker {
        Ref<MeshRenderer> renderer;
        float timer = 0; // counts down from 1, or from 2 for a kill
        bool isKill = false;
    };

    static inline Static<Ref<HitmarkerManager>> _instance;

    int _poolSize = 10;
    float _despawnDelay = 0.4f; // seconds
    float _size = 1;
    Curve _sizeCurve = Curve::Constant(1); // size by the remaining life, from 1 to 0
    Mesh* _hitMarkerModel = nullptr;
    Mesh* _hitMarkerKillModel = nullptr;

    TurnList<HitMarker> _hitMarkers;
};
