#pragma once
#include "engine/data/Value.h"
#include "engine/math/Random.h"

ENUM(BetColor, Black, Red, Green)

// How the ball was thrown. It rolls by itself from there, and in the same way on every peer.
struct RouletteThrow {
    uint32_t seed = 0;
    float wheelYaw = 0; // degrees, at that moment
    bool operator==(const RouletteThrow&) const = default;
};

// The way of a ball: round the rim against the turning wheel, down its slope, past the pins and from pocket to pocket,
// until one holds it. Places are in metres from the middle of the wheel.
class RouletteSpin {
public:
    static constexpr int Pockets = 37;
    // A bearing is how far a place on the wheel lies clockwise from where the green pocket begins.
    static int PocketAt(float bearing);
    static BetColor ColorOf(int pocket);

    explicit RouletteSpin(const RouletteThrow& start);
    // To so many seconds after the throw; false when nothing moves any more.
    bool AdvanceTo(double seconds);
    // Until the ball has kept to its color for so long that it counts. That takes so many seconds from the throw.
    double AdvanceToResult();

    float WheelYaw() const { return _wheelYaw; }
    Vec3 Ball() const;
    float BallSpeed() const;                           // on the wood
    int Knocks() const { return _knocks; }             // so often it has hit something
    int Pocket() const { return PocketAt(Bearing()); } // under the ball
    BetColor GetRouletteColorFromBall() const { return ColorOf(Pocket()); }

private:
    void Step();
    void Fly();
    void MoveTo(float radius);
    void HitWalls(float previousRadius);
    void HitPins(float previousRadius);
    void HitRidges();
    void Land();
    void Bounce(float upward, float outward);
    float Bearing() const;
    bool IsDecided() const;

    Random _random;
    int _steps = 0, _knocks = 0;
    float _wheelYaw, _wheelSpeed; // degrees, and a second
    float _angle, _turning;       // of the ball around the middle: radians, and a second
    float _radius, _outward = 0;  // metres, and a second
    float _height, _upward = 0;   // the same
    float _timeInSameSlot = 0;
    BetColor _curColor = BetColor::Green;
};
