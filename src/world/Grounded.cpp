#include "world/Grounded.h"
#include "engine/recipes/Terrain.h"
#include "world/IslandGround.h"

FIELDS(Grounded)

void Grounded::OnCreate() {
    const auto* ground = object.Root().GetInChildren<IslandGround>();
    Vec3 place = ground->object.ToLocal(object.Position());
    place.y += ground->GetTerrain()->Height(place.x, place.z);
    object.SetPosition(ground->object.ToWorld(place));
}
