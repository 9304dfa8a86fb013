#include "economy/casino/RouletteSpin.h"
#include "engine/math/Math.h"
#include "engine/physics/Physics.h"

static constexpr int StepsPerSecond = 240;
static constexpr float StepLength = 1.0f / StepsPerSecond, Gravity = Physics::Gravity;
static constexpr float PocketAngle = 360.0f / RouletteSpin::Pockets;

// ---- The shape of the wheel's model: where each part ends, in metres from the middle, and its height above the
// pockets
static constexpr float ConeEnd = 0.27f, PocketEnd = 0.375f, RingEnd = 0.52f, Rim = 0.62f;
static constexpr float ConeSlope = -0.3f, RingSlope = 0.4f, BowlSlope = 0.3f;
static constexpr float RingHeight = 0.05f, BowlHeight = RingHeight + (RingEnd - PocketEnd) * RingSlope;
// RoomInPocket: degrees that the ball can move to each side
static constexpr float RidgeHeight = 0.03f, RoomInPocket = 1.6f;
static constexpr float PinRadius = 0.57f, PinAngle = 45, PinWidth = 12;

// ---- Speeds, and the speed that is lost in a second
static constexpr float WheelSpeed = 150, WheelBrake = 8; // degrees a second
static constexpr float BallTurning = 8;                  // radians a second
static constexpr float SecondsToDecide = 2;
static constexpr float BowlDrag = 0.2f, WheelDrag = 0.6f, PocketDrag = 5;

static float SlopeAt(float radius) {
    if (radius < ConeEnd) return ConeSlope;
    if (radius < PocketEnd) return 0;
    return radius < RingEnd ? RingSlope : BowlSlope;
}

static float GroundAt(float radius) {
    if (radius < ConeEnd) return RingHeight + (radius - ConeEnd) * ConeSlope;
    if (radius < PocketEnd) return 0;
    if (radius < RingEnd) return RingHeight + (radius - PocketEnd) * RingSlope;
    return BowlHeight + (radius - RingEnd) * BowlSlope;
}

int RouletteSpin::PocketAt(float bearing) {
    return static_cast<int>(Repeat(bearing, 360) / PocketAngle) % Pockets;
}

BetColor RouletteSpin::ColorOf(int pocket) {
    if (pocket == 0) return BetColor::Green;
    return pocket % 2 ? BetColor::Black : BetColor::Red;
}

RouletteSpin::RouletteSpin(uint32_t seed, float wheelYaw)
    : _random(seed), _wheelYaw(wheelYaw), _wheelSpeed(WheelSpeed * _random.Float(0.85f, 1.15f)),
      _angle(_random.Float(0, 2 * Pi)), _turning(-BallTurning * _random.Float(0.9f, 1.1f)), _radius(Rim),
      _height(GroundAt(Rim)) {}

Vec3 RouletteSpin::Ball() const { return {std::sin(_angle) * _radius, _height, std::cos(_angle) * _radius}; }

bool RouletteSpin::IsDecided() const { return _timeInSameSlot > SecondsToDecide; }
float RouletteSpin::Bearing() const { return _angle * RadToDeg - _wheelYaw; }

void RouletteSpin::Advance(float seconds) {
    for (_time += seconds; _time > 0; _time -= StepLength) Step();
}

void RouletteSpin::Step() {
    float turn = _wheelSpeed * StepLength;
    _wheelYaw = Repeat(_wheelYaw + turn, 360);
    _wheelSpeed = std::max(_wheelSpeed - WheelBrake * StepLength, 0.0f);
    if (IsDecided())
        _angle += turn * DegToRad;
    else
        Roll();
}

void RouletteSpin::Roll() {
    float radius = _radius;
    Fly();
    HitWalls(radius);
    HitPins(radius);
    HitRidges();
    Land();

    BetColor color = ColorOf(Pocket());
    _timeInSameSlot = color == _curColor ? _timeInSameSlot + StepLength : 0;
    _curColor = color;
}

void RouletteSpin::Fly() {
    _outward += _radius * _turning * _turning * StepLength;
    MoveTo(std::max(_radius + _outward * StepLength, ConeEnd / 4));
    _angle += _turning * StepLength;
    _upward -= Gravity * StepLength;
    _height += _upward * StepLength;
}

// Moves the ball to another distance from the middle. On a smaller circle it goes round faster.
void RouletteSpin::MoveTo(float radius) {
    _turning *= _radius / radius * (_radius / radius);
    _radius = radius;
}

void RouletteSpin::Bounce(float upward, float outward) {
    _upward = upward;
    _outward = outward;
}

// The ball hits the rim, or the inner or outer wall of the pockets.
void RouletteSpin::HitWalls(float previousRadius) {
    auto crosses = [&](float wall) { return (previousRadius < wall) != (_radius < wall); };
    if (_radius > Rim) {
        MoveTo(Rim);
        _outward = 0;
    } else if (_height < RidgeHeight && (crosses(PocketEnd) || crosses(ConeEnd))) {
        MoveTo(previousRadius);
        _outward *= -0.4f;
    }
}

void RouletteSpin::HitPins(float previousRadius) {
    if (previousRadius <= PinRadius || _radius > PinRadius) return;
    if (Repeat(_angle * RadToDeg, PinAngle) > PinWidth) return;
    _turning *= _random.Float(0.4f, 0.9f);
    Bounce(_random.Float(0.2f, 0.7f), _random.Float(0, 0.3f));
}

// The ball hits a ridge between two pockets. A fast ball jumps over it.
void RouletteSpin::HitRidges() {
    if (_radius < ConeEnd || _radius > PocketEnd || _height > RidgeHeight) return;
    float wheel = _wheelSpeed * DegToRad, against = _turning - wheel;
    float offset = Repeat(Bearing(), PocketAngle) - PocketAngle / 2;
    if (std::abs(offset) < RoomInPocket || offset * against <= 0) return;
    _turning = wheel - against * _random.Float(0.5f, 0.95f);
    float speed = std::abs(against) * _radius;
    if (speed > 0.15f)
        Bounce(std::min(speed * _random.Float(0.7f, 1.4f), 1.5f),
               _outward + speed * _random.Float(-0.3f, 0.3f));
}

void RouletteSpin::Land() {
    float ground = GroundAt(_radius), slope = SlopeAt(_radius);
    if (_height > ground) return;
    _height = ground;
    if (_upward < -0.4f)
        Bounce(-0.4f * _upward, _outward);
    else
        _upward = slope * _outward;
    _outward -= Gravity * slope / (1 + slope * slope) * StepLength;

    bool isInPocket = _radius > ConeEnd && _radius < PocketEnd;
    float wheel = _radius < RingEnd ? _wheelSpeed * DegToRad : 0;
    float drag = isInPocket ? PocketDrag : _radius < RingEnd ? WheelDrag : BowlDrag;
    _turning += (wheel - _turning) * drag * StepLength;
    if (isInPocket) _outward -= _outward * PocketDrag * StepLength;
}
