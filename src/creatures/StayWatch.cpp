#include "creatures/StayWatch.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"

float StayWatch::Watch(Vec3 place, float radius) {
    if (Flat(place - from).Length() > radius) *this = {place};
    return seconds += Time::StepLength();
}
