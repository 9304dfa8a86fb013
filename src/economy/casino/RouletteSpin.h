#pragma once
#include "engine/data/Value.h"
#include "engine/math/Random.h"

ENUM(BetColor, Black, Red, Green)

// Simulates one throw of the ball, on the host only. The ball runs round the rim against the turning wheel, rolls down
// past the pins and jumps from pocket to pocket, until one holds it. Places are in metres from the middle of the wheel.
class RouletteSpin {
public:
    static constexpr int Pockets = 37;
    // Returns the pocket at a bearing: the angle on the wheel, clockwise from the start of the green pocket, in
    // degrees.
    static int PocketAt(float bearing);
    static BetColor ColorOf(int pocket);

    // The wheel starts at the given angle. The same seed gives the same throw.
    RouletteSpin(uint32_t seed, float wheelYaw);
    void Advance(float seconds);

    // True when the ball has stayed on one color long enough. From then on the ball turns with the wheel.
    bool IsDecided() const;
    bool IsSpinning() const { return _wheelSpeed > 0; }

    float WheelYaw() const { return _wheelYaw; } // degrees
    Vec3 Ball() const;
    int Pocket() const { return PocketAt(Bearing()); } // the pocket under the ball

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
    float _time = 0;              // seconds that haven't been simulated yet
    float _wheelYaw, _wheelSpeed; // degrees; degrees a second
    float _angle, _turning;       // the ball's angle around the middle in radians; radians a second
    float _radius, _outward = 0;  // the ball's distance from the middle in metres; m/s
    float _height, _upward = 0;   // metres; m/s
    float _timeInSameSlot = 0;
    BetColor _curColor = BetColor::Green;
};
