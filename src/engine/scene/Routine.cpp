#include "engine/scene/Routine.h"
#include "engine/scene/SceneState.h"
#include "engine/scene/Time.h"

// Seconds. Sums of frame times are a little inexact, and a wait of half a second must not last a frame longer for it.
static constexpr double Rounding = 1e-5;

Routine::Routine(RoutineState* state) : _state(state) {
    if (_state) _state->holders++;
}
Routine::Routine(const Routine& other) : Routine(other._state) {}
Routine::~Routine() { RoutineOwner::Release(_state); }

Routine& Routine::operator=(const Routine& other) {
    RoutineState* old = std::exchange(_state, other._state);
    if (_state) _state->holders++;
    RoutineOwner::Release(old);
    return *this;
}

bool Routine::IsRunning() const { return _state && !_state->ended; }

void Routine::Stop() {
    if (IsRunning()) RoutineOwner::Stop(_state);
}

RoutineState* RoutineOwner::Begin(Component& owner, std::coroutine_handle<> handle) {
    auto* state = new RoutineState{handle, &owner, owner._routines};
    owner._routines = state;
    state->holders = 1; // the coroutine itself
    state->running = true;
    return state;
}

// Called when the coroutine is destroyed, because it came to its end or was stopped.
void RoutineOwner::End(RoutineState* state) {
    state->ended = true;
    state->handle = nullptr;
    for (RoutineState** link = &state->owner->_routines; *link; link = &(*link)->next)
        if (*link == state) {
            *link = state->next;
            break;
        }
    Release(state);
}

void RoutineOwner::Fail(RoutineState* state) { ReportFailure(state->owner, "a routine"); }

void RoutineOwner::Release(RoutineState* state) {
    if (state && --state->holders == 0) delete state;
}

// A routine that runs at this moment can't be destroyed yet: it ends at its next wait.
void RoutineOwner::Stop(RoutineState* state) {
    state->ended = true;
    if (!state->running && state->handle) state->handle.destroy();
}

void RoutineOwner::StopAll(Component& owner) {
    for (RoutineState* state = owner._routines; state;) {
        RoutineState* next = state->next;
        Stop(state);
        state = next;
    }
}

void RoutineOwner::Wait(RoutineState* state, Wake wake) {
    state->wake = wake;
    state->holders++;
    SceneState::Get().routines[static_cast<int>(wake)].push_back(state);
}

void RoutineOwner::WaitFor(RoutineState* state, float seconds, bool realTime) {
    state->time = (realTime ? Time::Real() : Time::Now()) + seconds - Rounding;
    state->realTime = realTime;
    Wait(state, Wake::Frame);
}

bool RoutineOwner::IsDue(RoutineState* state) {
    if (state->ended) return true;
    try {
        if (state->condition && !state->condition()) return false;
    } catch (...) {
        Fail(state);
        Stop(state);
        return true;
    }
    return (state->realTime ? Time::Real() : Time::Now()) >= state->time;
}

void RoutineOwner::Resume(Wake wake) {
    auto& waiting = SceneState::Get().routines[static_cast<int>(wake)];
    size_t count = waiting.size(), kept = 0; // waits that are added meanwhile have their turn next time
    for (size_t i = 0; i < count; i++) {
        RoutineState* state = waiting[i];
        if (!IsDue(state)) {
            waiting[kept++] = state;
            continue;
        }
        if (!state->ended) {
            state->condition = nullptr;
            state->time = 0;
            state->running = true;
            state->handle.resume();
        } else if (state->handle) {
            state->handle.destroy(); // it was stopped while it ran, and has now reached a wait
        }
        Release(state);
    }
    waiting.erase(waiting.begin() + static_cast<ptrdiff_t>(kept),
                  waiting.begin() + static_cast<ptrdiff_t>(count));
}
