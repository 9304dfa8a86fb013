#pragma once
#include "engine/net/NetComponent.h"

class Camera;
class Player;
struct InputContext;

// Lets a dead player look at the own body from all sides. PlayerCamera passes on the turns of the view. Where the ground,
// the sea or a thing would hide the body, the camera looks from higher up.
class PlayerDeathCam : public NetComponent {
    COMPONENT(PlayerDeathCam, NetComponent)
public:
    void EnableDeathCam(); // the camera starts at the eyes and moves back
    void DisableDeathCam();
    void Turn(Vec2 pitchAndYaw);

protected:
    void OnClientStart() override;
    void OnClientStop() override;
    void OnLateFrame() override;

private:
    void OnScroll(const InputContext& input);
    void OnMove(const InputContext& input);
    void Zoom(float by);
    void Orbit(const Object& body);
    float FreeWay(Vec3 body, Vec3 back) const;
    bool CanSee(Vec3 body, float pitch) const;
    float LowestPitch(Vec3 body) const;

    // ---- Template; metres; speeds are shares of the way in a second
    Ref<Player> _player;
    Ref<Camera> _deathCam;
    float _rotSpeed = 12;
    float _distance = 4, _minZoom = 1.5f, _maxZoom = 8;
    float _zoomAmountPerScroll = 0.5f, _controllerZoomSpeed = 3;
    float _zoomSpeed = 10;
    float _colOffset = 0.2f; // distance from a wall

    Vec2 _targetRot;  // pitch and yaw that the player wants
    float _pitch = 0; // the one that can be had
    Quat _curRot;
    float _curDist = 0, _targetDist = 0, _controllerZoomInput = 0;
};
