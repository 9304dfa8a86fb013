#pragma once
#include "boat/MapDot.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CanvasGroup;

// A round map, with the direction of the boat or the player at the top. A beam turns on it and lights up friends,
// islands and the place where the player died last. Only one radar is on at a time.
class RadarUI : public Component {
    COMPONENT(RadarUI, Component)
public:
    static void SetLastDeathPos(Vec3 position) { _lastDeathPos = position; }

    // Fades the picture in or out. A map in the inventory doesn't fade, because nobody sees it.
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
    void HideUnknownIslands(size_t known) const;
    void Show(MapDot& dot, Vec3 position);

    static inline SessionStatic<Vec3> _lastDeathPos; // zero if the player hasn't died

    // ---- Template
    float _defaultZoom = 15, _zoomSpeed = 15, _zoomAcc = 1.5f, _maxZoomAccMultiplier = 3;
    Vec2 _zoomMinMax{5, 50};       // a smaller number shows a smaller part of the world
    float _mapScale = 0.01f;       // units on the map for a metre
    float _radarRotSpeed = 0.25f;  // turns a second
    float _maxPosDist = 0.107f;    // units from the middle to the rim
    float _angleForPing = 1;       // degrees between the beam and a dot that lights up
    bool _useBoatRotation = false; // the map shows the surroundings of the boat instead of the player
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
