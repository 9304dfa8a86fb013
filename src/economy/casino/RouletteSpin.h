#pragma once
#include "engine/data/Value.h"
#include "engine/math/Random.h"

ENUM(BetColor, Black, Red, Green)

// One throw of the ball, which only the host computes: round the rim against the turning wheel, down its slope, past the pins
// and from pocket to pocket, until one holds the ball. Places are in metres from the middle of the wheel.
class RouletteSpin {
public:
    static constexpr int Pockets = 37;
    // A bearing is how far a place on the wheel lies clockwise from where the green pocket begins.
    static int PocketAt(float bearing);
    static BetColor ColorOf(int pocket);

    // The wheel turns on from the given angle. The same seed gives the same throw.
    RouletteSpin(uint32_t seed, float wheelYaw);
    void Advance(float seconds);

    // The ball has kept to one color for so long that the color counts. From then on the ball turns with the wheel.
    bool IsDecided() const;
    bool IsSpinning() const { return _wheelSpeed > 0; }

    float WheelYaw() const { return _wheelYaw; } // degrees
    Vec3 Ball() const;
    int Pocket() const { return PocketAt(Bearing()); } // under the ball

private:
    void Step();
    void Roll();
    void Fly();
    void MoveTo(float radius);
    void HitWalls(float previousRadius);
    void HitPins(float previousRadius);
    void HitRidges();
    void Land();
    void Bounce(float upward, float outward);
    float Bearing() const;

    Random _random;
    float _time = 0;              // that the steps still have to make up for, in seconds
    float _wheelYaw, _wheelSpeed; // degrees, and a second
    float _angle, _turning;       // of the ball around the middle: radians, and a second
    float _radius, _outward = 0;  // metres, and a second
    float _height, _upward = 0;   // the same
    float _timeInSameSlot = 0;
    BetColor _curColor = BetColor::Green;
};
