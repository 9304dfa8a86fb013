#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// The sea: how high it stands where and when, the same for all peers, and how it carries what swims.
//     if (WaterManager::IsUnderWater(position)) …
class WaterManager : public Component {
    COMPONENT(WaterManager, Component)
public:
    // With its waves, which differ by a few hand's breadths from the height of still water.
    static float GetWaterHeight(Vec3 worldPos);
    static float WaterHeight();
    static bool IsUnderWater(Vec3 worldPos) { return worldPos.y <= GetWaterHeight(worldPos); }
    struct WaterInfo {
        bool underWater;
        float depth; // negative above the surface
    };
    static WaterInfo GetWaterInfo(Vec3 worldPos);

    static float ItemMinForce() { return _instance->_itemMinForce; }
    static float ItemAngularVelocty() { return _instance->_itemAngularVelocity; }
    static float ItemWaterMaxVelocity() { return _instance->_itemWaterMaxVelocity; }
    static float ItemBouyancy() { return _instance->_itemBouyancy; }
    static float BoatWaterForce() { return _instance->_boatWaterForce; }
    static float ItemWaterDrag() { return _instance->_itemWaterDrag; }
    static float ItemAngularDrag() { return _instance->_itemAngularWaterDrag; }

    // In each tick of the session: its clock moves the waves.
    static void OnTickUpdate();

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<WaterManager>> _instance;

    struct Wave {
        Vec3 direction;
        float frequency, speed; // radians a metre and a second
        float height;
        double At(Vec3 place, double time) const;
    };

    float _itemMinForce = 0, _itemAngularVelocity = 3, _itemWaterMaxVelocity = 1, _itemBouyancy = 25;
    float _itemWaterDrag = 1.5f, _itemAngularWaterDrag = 2;
    float _boatWaterForce = 800;
    Ref<Object> _mainWater; // its height is that of the sea, its width how high the waves go

    Wave _waves[2] = {{{0.8f, 0, 0.6f}, 0.16f, 0.9f, 0.01f}, {{-0.28f, 0, 0.96f}, 0.11f, 0.7f, 0.02f}};
    float _waterLevel = 0, _modelScale = 1;
    double _waveOffset = 0; // from this peer's clock to that of the session
};
