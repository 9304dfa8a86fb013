#include "player/Fingers.h"
#include "engine/math/Math.h"
#include "engine/scene/Object.h"

static constexpr const char* Names[] = {"Index1", "Middle1", "Ring1", "Thumb1"};
// Degrees of each joint of a fist. Fingers bend towards the palm, thumbs along the palm and down.
static constexpr float FingerDegrees[] = {80, 95, 60};
static constexpr Vec3 ThumbDegrees[] = {{0, 40, 25}, {0, 10, 40}, {0, 0, 40}};

void Fingers::Find(const Object& hand) {
    bool isRight = hand.Name().ends_with("_R");
    _side = isRight ? 1.0f : -1.0f;
    for (size_t finger = 0; finger < _joints.size(); finger++) {
        Object* joint = hand.Find(Names[finger] + std::string(isRight ? "_R" : "_L"));
        _rest[finger] = joint ? joint->LocalRotation() : Quat();
        for (Ref<Object>& place : _joints[finger]) {
            place = joint;
            joint = joint && !joint->Children().empty() ? joint->Children().front() : nullptr;
        }
    }
}

// The fingers of a right hand point along x, with the palm below.
void Fingers::Bend(Vec3 amounts) {
    const float bends[] = {amounts.x, amounts.y, amounts.y, amounts.z};
    for (size_t finger = 0; finger < _joints.size(); finger++)
        for (int i = 0; i < Joints; i++) {
            if (!_joints[finger][i]) return;
            Vec3 degrees = finger == 3 ? ThumbDegrees[i] : Vec3{0, 0, FingerDegrees[i]};
            degrees = degrees * (bends[finger] * _side);
            Quat bend = Quat::Euler(0, degrees.y, -degrees.z);
            _joints[finger][i]->SetLocalRotation(i == 0 ? _rest[finger] * bend : bend);
        }
}
