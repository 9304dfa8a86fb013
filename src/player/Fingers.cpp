#include "player/Fingers.h"
#include "engine/math/Math.h"
#include "engine/scene/Object.h"

static constexpr const char* Names[] = {"Index1", "Middle1", "Ring1", "Thumb1"};
// Of each joint, when it is bent all the way. Thumbs lie across.
static constexpr float FingerDegrees[] = {80, 95, 60}, ThumbDegrees[] = {25, 45, 55};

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

// Fingers point along x and bend towards the palm, which is below.
void Fingers::Bend(Vec3 amounts) {
    const float bends[] = {amounts.x, amounts.y, amounts.y, amounts.z};
    for (size_t finger = 0; finger < _joints.size(); finger++) {
        bool isThumb = finger == 3;
        for (int i = 0; i < Joints; i++) {
            if (!_joints[finger][i]) return;
            float degrees = -_side * bends[finger] * (isThumb ? ThumbDegrees : FingerDegrees)[i];
            Quat bend = isThumb ? Quat::Euler(0, -degrees, 0) : Quat::Euler(0, 0, degrees);
            _joints[finger][i]->SetLocalRotation(i == 0 ? _rest[finger] * bend : bend);
        }
    }
}
