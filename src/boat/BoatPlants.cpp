#include "boat/BoatPlants.h"
#include "engine/math/Bounds.h"
#include "engine/scene/Time.h"
#include "world/InstanceManager.h"

FIELDS(BoatPlants, _size)

static constexpr double LookDelay = 0.5;    // seconds
static constexpr float RestDistance = 0.1f; // metres between two looks; a boat on the waves moves less

void BoatPlants::OnFrame() {
    if (Time::Now() < _nextLook) return;
    _nextLook = Time::Now() + LookDelay;
    Vec3 place = object.Position();
    bool rests = Distance(std::exchange(_place, place), place) < RestDistance;
    if (rests && !_isFlat) Flatten();
    _isFlat = rests;
}

void BoatPlants::Flatten() const {
    Bounds room;
    room.Add({-_size.x / 2, -_size.y, -_size.z / 2});
    room.Add({_size.x / 2, 0, _size.z / 2});
    InstanceManager::RemoveInstances([&](Vec3 place) { return room.Contains(object.ToLocal(place)); });
}
