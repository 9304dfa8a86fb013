#pragma once
#include "GameFramework/MainTimer.h"
#include "GameFramework/MonoSingleton.h"
#include "GameFramework/ThreadTimer.h"
#include "engine/core/Event.h"

namespace GameFramework {

// The timers of the game, for calls that belong to no object: Timer::Global().NextFrame(&Shop::Open). For calls that
// should end with an object, use Tween::Delay; for several steps, a Routine.
class Timer : public MonoSingleton<Timer> {
    COMPONENT(Timer, MonoSingleton)
public:
    static constexpr int LateOrder = 300; // after everything else has found its place in the frame

    static MainTimer& Global() { return Instance()->_global; }
    static MainTimer& GlobalLate() { return Instance()->_globallate; } // after all objects have moved
    // For calls that end with a scene: whoever leaves the scene calls Scene().Clean().
    static MainTimer& Scene() { return Instance()->_scene; }
    // For work that would take longer than a frame.
    static ThreadTimer& Thread() { return Instance()->_thread; }

    Event<> CameraUpdate;  // in each frame, after GlobalLate
    Event<> destoryAction; // the game ends; WindowEvents::OnPause tells when it is interrupted

protected:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override { destoryAction(); }

private:
    MainTimer _global, _globallate, _scene;
    ThreadTimer _thread; // ends before the timers that its callbacks may use
};

} // namespace GameFramework
