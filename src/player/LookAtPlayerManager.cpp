#include "player/LookAtPlayerManager.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Math.h"

FIELDS(LookAtPlayerManager, _lookAtPlayerObjects)

void LookAtPlayerManager::OnLateFrame() {
    if (!GameInfo::CurCamera) return;
    Vec3 forward = Flat(GameInfo::CurCamera->object.Forward());
    if (forward.SqrLength() < 0.0001f) return; // the player looks straight up or down
    for (const Ref<Object>& object : _lookAtPlayerObjects)
        if (object) object->SetRotation(Quat::Look(forward));
}
