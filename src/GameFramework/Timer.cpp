#include "GameFramework/Timer.h"

namespace GameFramework {

FIELDS(Timer)

void Timer::OnFrame() {
    _global.Update();
    _scene.Update();
}

void Timer::OnLateFrame() {
    _globallate.Update();
    CameraUpdate();
}

} // namespace GameFramework
