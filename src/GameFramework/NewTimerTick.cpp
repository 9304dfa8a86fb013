#include "GameFramework/NewTimerTick.h"
#include "engine/scene/Component.h"

namespace GameFramework {

void NewTimerTick::Update() {
    for (uint32_t left = _nextFrame.Count(); left > 0; left--)
        RunGuarded(nullptr, "a call for this frame", _nextFrame.Get());
}

} // namespace GameFramework
