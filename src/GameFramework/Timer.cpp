#include "GameFramework/Timer.h"
#include "engine/scene/Time.h"

namespace GameFramework {

FIELDS(Timer)

void Timer::OnFrame() {
    if (Time::IsSteady()) _thread.WaitForAll(); // so that each run is the same
    _global.Update();
    _scene.Update();
}

void Timer::OnLateFrame() {
    _globallate.Update();
    CameraUpdate();
}

} // namespace GameFramework
