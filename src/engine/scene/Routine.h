#pragma once
// Things that take time, written top down:
//
//     Routine Crab::Nap() {
//         while (_sleepy) {
//             co_await Seconds{2};
//             Snore();
//         }
//     }
//
// A call runs the routine at once, up to its first wait. The routine belongs to its component and ends when the
// component is destroyed or its object is deactivated; it goes on when only the component is disabled. To go on after a
// deactivation, start it in OnEnable. Pass values and Refs, never pointers or references: their targets may be gone
// after a wait.

#include <concepts>
#include <coroutine>
#include <functional>

class Component;
struct RoutineState;

enum class Wake : unsigned char { Frame, EndOfFrame, Step };

// A running routine; dropping the handle changes nothing.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    Routine(const Routine& other);
    Routine& operator=(const Routine& other);
    ~Routine();

    bool IsRunning() const;
    void Stop(); // the routine itself may call this too

private:
    explicit Routine(RoutineState* state);
    RoutineState* _state = nullptr;
};

// The waits. Each takes at least until the next frame, also one of 0 seconds.
struct NextFrame {};  // after the frame hooks
struct EndOfFrame {}; // when the picture is drawn
struct NextStep {};   // after the next physics step
struct Seconds {
    float seconds;
}; // game time
struct RealSeconds {
    float seconds;
};             // the clock on the wall
struct Until { // tested once a frame
    explicit Until(std::function<bool()> holds) : holds(std::move(holds)) {}
    std::function<bool()> holds;
};

// A routine's state: what it waits for, and its owner.
struct RoutineState {
    std::coroutine_handle<> handle;
    Component* owner = nullptr;
    RoutineState* next = nullptr; // the next routine of the same owner
    int holders = 0;              // how many handles and schedulers use this state
    bool running = false;         // true while its code runs, false while it waits
    bool ended = false;

    Wake wake = Wake::Frame;
    double time = 0; // it goes on at this game time or real time
    bool realTime = false;
    std::function<bool()> condition;
};

class RoutineOwner {
public:
    static RoutineState* Begin(Component& owner, std::coroutine_handle<> handle);
    static void End(RoutineState* state);
    static void Fail(RoutineState* state);
    static void Release(RoutineState* state);
    static void Wait(RoutineState* state, Wake wake);
    static void WaitFor(RoutineState* state, float seconds, bool realTime);
    static void Stop(RoutineState* state);
    static void StopAll(Component& owner);
    static void Resume(Wake wake); // called by the frame loop

private:
    static bool IsDue(RoutineState* state);
};

struct Routine::promise_type {
    RoutineState* state;

    // The component is the routine's `this` or its first argument.
    template<class Owner, class... Args> promise_type(Owner& owner, Args&...)
        : state(RoutineOwner::Begin(owner, std::coroutine_handle<promise_type>::from_promise(*this))) {}
    ~promise_type() { RoutineOwner::End(state); }

    Routine get_return_object() { return Routine(state); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { RoutineOwner::Fail(state); }

    struct Suspend {
        RoutineState* state;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept { state->running = false; }
        void await_resume() const noexcept {}
    };
    Suspend await_transform(NextFrame) { return Wait(Wake::Frame); }
    Suspend await_transform(EndOfFrame) { return Wait(Wake::EndOfFrame); }
    Suspend await_transform(NextStep) { return Wait(Wake::Step); }
    Suspend await_transform(Seconds wait) {
        RoutineOwner::WaitFor(state, wait.seconds, false);
        return {state};
    }
    Suspend await_transform(RealSeconds wait) {
        RoutineOwner::WaitFor(state, wait.seconds, true);
        return {state};
    }
    Suspend await_transform(Until wait) {
        state->condition = std::move(wait.holds);
        return Wait(Wake::Frame);
    }
    Suspend await_transform(Routine other) {
        auto hasEnded = [other] { return !other.IsRunning(); };
        return await_transform(Until(hasEnded));
    }

private:
    Suspend Wait(Wake wake) {
        RoutineOwner::Wait(state, wake);
        return {state};
    }
};
