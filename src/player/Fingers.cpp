#include "player/Fingers.h"
#include "engine/math/Math.h"
#include "engine/scene/Object.h"

static constexpr const char* Names[] = {"Index1", "Middle1", "Ring1", "Little1", "Thumb1"};
static constexpr size_t Thumb = 4;
// Degrees of each joint of a fist. The thumb comes round to the other side of what the fingers close around.
static constexpr float FingerDegrees[] = {80, 95, 60}, ThumbDegrees[] = {0, 45, 50};
static constexpr Vec3 ThumbTurn{38, -121, -110};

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
    const float bends[] = {amounts.x, amounts.y, amounts.y, amounts.y, amounts.z};
    Quat thumbTurn = Quat::Euler(ThumbTurn.x, ThumbTurn.y * _side, ThumbTurn.z * _side);
    for (size_t finger = 0; finger < _joints.size(); finger++)
        for (int i = 0; i < Joints; i++) {
            if (!_joints[finger][i]) return;
            float degrees = (finger == Thumb ? ThumbDegrees : FingerDegrees)[i] * bends[finger];
            Quat bend = Quat::Euler(0, 0, -degrees * _side);
            if (i == 0 && finger == Thumb) bend = Slerp(Quat(), thumbTurn, bends[finger]);
            _joints[finger][i]->SetLocalRotation(i == 0 ? _rest[finger] * bend : bend);
        }
}
