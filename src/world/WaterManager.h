#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/graphics/Environment.h"
#include "engine/scene/Component.h"
#include "world/SeaWaves.h"

class Material;

// The sea: its height at each place and time, which is the same for all peers, and the values for floating things. The
// surface consists of nine tiles around the player.
//     if (WaterManager::IsUnderWater(position)) …
class WaterManager : public Component {
    COMPONENT(WaterManager, Component)
public:
    static constexpr int LateOrder = 200; // after the camera has reached its final place in the frame

    // Includes the waves, which stay within some decimetres of the height of still water.
    static float GetWaterHeight(Vec3 worldPos);
    static float WaterHeight();
    static bool IsUnderWater(Vec3 worldPos) { return worldPos.y <= GetWaterHeight(worldPos); }
    struct WaterInfo {
        bool underWater;
        float depth; // negative above the surface
    };
    static WaterInfo GetWaterInfo(Vec3 worldPos);
    // Plays a splash for something that falls into the water with this speed in m/s.
    static void PlaySplash(Vec3 worldPos, float speed);

    static float ItemMinForce() { return _instance->_itemMinForce; }
    static float ItemAngularVelocty() { return _instance->_itemAngularVelocity; }
    static float ItemWaterMaxVelocity() { return _instance->_itemWaterMaxVelocity; }
    static float ItemBouyancy() { return _instance->_itemBouyancy; }
    static float BoatWaterForce() { return _instance->_boatWaterForce; }
    static float ItemWaterDrag() { return _instance->_itemWaterDrag; }
    static float ItemAngularDrag() { return _instance->_itemAngularWaterDrag; }

    // Called in each tick of the session, whose clock moves the waves.
    static void OnTickUpdate();
    // Lays the surface around this object instead of the player; without an object, around the player again.
    static void SetCustomWaterTarget(Object* target);

    // Raised when the local player's eyes go under water or come out.
    static inline Static<Event<bool>> OnEyesUnderWater;

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    static inline Static<Ref<WaterManager>> _instance;

    const Object* Target() const;
    void LayTiles(Vec3 around);
    void SetUnderWater(bool isUnderWater);

    float _itemMinForce = 0, _itemAngularVelocity = 3, _itemWaterMaxVelocity = 1, _itemBouyancy = 25;
    float _itemWaterDrag = 1.5f, _itemAngularWaterDrag = 2;
    float _boatWaterForce = 800;
    Material* _waterMat = nullptr;
    // The first tile: its height is the height of the sea, its scale that of the waves.
    Ref<Object> _mainWater;
    int _tileSize = 200;
    Surroundings _underWater; // light and fog while the eyes are under water

    std::vector<Ref<Object>> _waterTiles;
    Ref<Object> _customTarget;
    bool _isUnderWater = false;
    Surroundings _aboveWater;

    SeaWaves _waves;
    float _waterLevel = 0, _modelScale = 1;
    double _waveOffset = 0; // seconds to add to this peer's clock to get the session's clock
};
