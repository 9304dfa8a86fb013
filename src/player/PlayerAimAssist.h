#pragma once
#include "engine/core/World.h"
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

class Attackable;
class CrosshairView;
class Player;

// Helps this device's player to aim: when an animal or an opponent has been near the crosshair for a moment, the view
// follows it, until the player looks elsewhere himself. Whoever has something to attack with sees the crosshair.
class PlayerAimAssist : public Component {
    COMPONENT(PlayerAimAssist, Component)
public:
    // ---- Settings, kept for the next time
    static bool IsEnabled();
    static void SetEnabled(bool enabled);
    static float Strength() { return IsEnabled() ? *_strength : 0; }
    static void SetStrength(float strength);    // 0 to 10, 1 being usual; for this run only
    static void SetTrackingSharpness(float to); // of the way to the target, a second
    static void SetMaxRotationSpeed(float to);  // degrees a second
    float TrackingSharpness() const;
    float MaxRotationSpeed() const;

    // How the view is to turn by itself in this frame. Rotations and input are pitch and yaw.
    Vec2 GetRotationDelta(Vec3 cameraPosition, Vec2 rotation, Vec2 lookInput);

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    struct View {
        Vec3 position, forward;
    };

    void ShowCrosshair(bool isArmed);
    bool IsAiming() const;
    float Reach() const;
    float Alignment(const View& view, const Attackable& target) const;
    Attackable* FindBestTarget(const View& view) const;
    void Engage(const View& view);
    Vec2 Track(const View& view, Vec2 rotation) const;
    void Interrupt(double cooldown);

    // ---- Template
    Ref<Player> _player;
    float _acquirePadding = 2.5f;                       // metres that one sees farther than one reaches
    float _adsAcquireAngle = 26, _hipAcquireAngle = 18; // degrees from the middle, along sights and otherwise
    float _trackingBreakAngle = 55;
    float _targetScanInterval = 0.1f;                       // seconds
    float _trackingSharpness = 24, _maxRotationSpeed = 360; // until somebody has set others

    static inline Static<float> _strength{1.0f};

    // ---- State; times are real
    Ref<CrosshairView> _crosshair;
    Ref<Attackable> _target, _candidate;
    double _candidateSince = 0, _nextScan = 0, _pausedUntil = 0;
    float _resistance = 0; // degrees that the player has turned of late
};
