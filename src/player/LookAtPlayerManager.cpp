#include "player/LookAtPlayerManager.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"

FIELDS(LookAtPlayerManager, _lookAtPlayerObjects)

void LookAtPlayerManager::OnLateFrame() {
    if (!GameInfo::CurCamera) return;
    Vec3 forward = GameInfo::CurCamera->object.Forward();
    forward.y = 0;
    if (forward.SqrLength() < 0.0001f) return; // straight up or down
    for (const Ref<Object>& object : _lookAtPlayerObjects)
        if (object) object->SetRotation(Quat::Look(forward));
}
