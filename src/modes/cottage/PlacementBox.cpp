#include "modes/cottage/PlacementBox.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Time.h"
#include "modes/cottage/PlacementSystem.h"

FIELDS(PlacementBox, _openDuration)

void PlacementBox::Open(PlacementSystem& system) {
    if (!std::exchange(_opening, true)) OpenSlowly(&system);
}

Routine PlacementBox::OpenSlowly(Ref<PlacementSystem> system) {
    for (Collider* collider : object.AllInChildren<Collider>()) collider->SetEnabled(false);
    Vec3 scale = object.LocalScale();
    for (float elapsed = 0; elapsed < _openDuration;) {
        elapsed += Time::Delta();
        float t = Clamp01(elapsed / _openDuration);
        object.SetLocalScale(scale * (1 - t * t));
        co_await NextFrame{};
    }
    if (system) system->BeginNewPlacement(*Content, object.Position());
    Destroy(&object);
}
