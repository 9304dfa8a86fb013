#include "engine/graphics/Hills.h"
#include "engine/graphics/WorldPainter.h"
#include "engine/recipes/Terrain.h"

FIELDS(Hills)

void Hills::OnEnable() { WorldPainter::Get().hills.push_back(this); }
void Hills::OnDisable() { std::erase(WorldPainter::Get().hills, this); }

float Hills::Height(float x, float z) const {
    Vec3 place = object.Position();
    return place.y + _terrain->RoughHeight(x - place.x, z - place.z);
}
