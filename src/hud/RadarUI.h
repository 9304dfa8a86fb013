#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "hud/MapDot.h"

class CanvasGroup;
struct HeldUses;

// A round map with the way ahead at the top: the boat's, or one in a hand. A beam goes round it, and where it passes
// friends, islands and the place of one's last death light up. Only one is on at a time.
class RadarUI : public Component {
    COMPONENT(RadarUI, Component)
public:
    static void SetLastDeathPos(Vec3 position) { _lastDeathPos = position; }

    static HeldUses Uses(); // what buttons offer while there is one to look at

    // In an inventory there is nothing to be seen fading.
    void ToggleIsOn(bool to, bool isInInventory);
    void ToggleIsZoomingIn(bool to);
    void ToggleIsZoomingOut(bool to);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Zoom();
    void MoveAndTurn(Vec3 position, float yaw);
    void ShowDots();
    void Show(MapDot& dot, Vec3 position);

    static inline SessionStatic<Vec3> _lastDeathPos; // zero: none

    // ---- Template
    float _defaultZoom = 15, _zoomSpeed = 15, _zoomAcc = 1.5f, _maxZoomAccMultiplier = 3;
    Vec2 _zoomMinMax{5, 50};      // the smaller, the closer
    float _mapScale = 0.01f;      // units for a metre
    float _radarRotSpeed = 0.25f; // turns a second
    float _maxPosDist = 0.107f;   // from the middle to the rim
    float _angleForPing = 1;
    bool _useBoatRotation = false; // shows what is around the boat, not around the player
    Ref<Object> _mapRotation;
    std::vector<MapDot> _otherPlayerDots, _islandDots;
    MapDot _lastDeathDot;
    Ref<CanvasGroup> _canvasGroup;

    // ---- State
    bool _isOn = false, _isZoomingIn = false, _isZoomingOut = false;
    Vec2 _localPlayerPos, _radarSweepDir;
    float _curRadarRot = 0; // turns
    float _curZoom = 0, _zoomMultiplier = 1;
    float _curZoomSpeed = 1, _curZoomTickTime = 0;
};
