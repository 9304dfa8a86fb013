#include "GameFramework/MainTimer.h"
#include "engine/scene/Component.h"
#include "engine/scene/Time.h"
#include <algorithm>
#include <limits>

namespace GameFramework {

static MainTimer::CountingCallBack WithoutCount(MainTimer::CallBack callback) {
    return [callback = std::move(callback)](int) { callback(); };
}

// False if the call has failed.
static bool Make(const MainTimer::CountingCallBack& callback, int times) {
    bool isDone = false;
    RunGuarded(nullptr, "a timer", [&] {
        callback(times);
        isDone = true;
    });
    return isDone;
}

// ---- Adding and removing

uint32_t MainTimer::NextFrame(CallBack callback) {
    return Add(Once, 1, 0, WithoutCount(std::move(callback)));
}
uint32_t MainTimer::FrameLoop(CallBack callback) {
    return Add(EachFrame, 0, 0, WithoutCount(std::move(callback)));
}
uint32_t MainTimer::FrameTicker(int times, CallBack callback) {
    return Add(SomeFrames, std::max(times, 1), 0, WithoutCount(std::move(callback)));
}
uint32_t MainTimer::After(float seconds, CallBack callback) {
    return Add(Delayed, 1, seconds, WithoutCount(std::move(callback)));
}
uint32_t MainTimer::TimeLoop(float duration, CallBack callback) {
    return Add(EachTime, 0, duration, WithoutCount(std::move(callback)));
}
uint32_t MainTimer::Ticker(float gap, int times, CountingCallBack callback) {
    return Add(SomeTimes, std::max(times, 1), gap, std::move(callback));
}

uint32_t MainTimer::Add(Kind kind, int times, float gap, CountingCallBack callback) {
    uint32_t id = ++_count << 8 | kind;
    double now = kind == Delayed ? Time::Real() : Time::Now();
    Calls& calls = _calls[kind];
    auto place = calls.end();
    if (kind == Delayed)
        place = std::find_if(calls.begin(), calls.end(),
                             [&](const Call& call) { return call.nextTime <= now + gap; });
    calls.insert(place, {id, times, gap, now + gap, std::move(callback)});
    return id;
}

bool MainTimer::Remove(uint32_t id) {
    uint32_t kind = id & 255;
    if (kind >= Kinds) return false;
    for (Call& call : _calls[kind])
        if (call.id == id) {
            call.id = 0;
            call.callback = nullptr;
            return true;
        }
    return false;
}

void MainTimer::Clean() {
    for (uint32_t kind = 0; kind < Kinds; kind++)
        if (kind != EachTime)
            for (Call& call : _calls[kind]) call.id = 0;
}

// ---- Each frame

void MainTimer::Update() {
    static constexpr double Always = std::numeric_limits<double>::infinity();
    for (Kind kind : {Once, EachFrame, SomeFrames}) Run(_calls[kind], Always);
    RunDelayed();
    for (Kind kind : {SomeTimes, EachTime}) Run(_calls[kind], Time::Now());
    UpdateMain();
}

void MainTimer::Run(Calls& calls, double now) {
    size_t count = calls.size();
    for (size_t i = 0; i < count; i++) {
        if (!calls[i].id || now <= calls[i].nextTime) continue;
        // Taken out, because the call may add others, and so move the list.
        CountingCallBack callback = std::move(calls[i].callback);
        int times = calls[i].times;
        bool isLast = !Make(callback, times) || times == 1;
        calls[i].callback = std::move(callback);
        calls[i].times = std::max(times - 1, 0);
        calls[i].nextTime = Time::Now() + calls[i].gap;
        if (isLast) calls[i].id = 0;
    }
    std::erase_if(calls, [](const Call& call) { return !call.id; });
}

void MainTimer::RunDelayed() {
    Calls& calls = _calls[Delayed];
    while (!calls.empty() && calls.back().nextTime <= Time::Real()) {
        Call call = std::move(calls.back());
        calls.pop_back();
        if (call.id) Make(call.callback, 1);
    }
}

void MainTimer::ToMain(CallBack callback) {
    std::lock_guard lock(_mutex);
    _fromThreads.NextFrame(std::move(callback));
}

void MainTimer::UpdateMain() {
    {
        std::lock_guard lock(_mutex);
        std::swap(_fromThreads, _handedOver);
    }
    _handedOver.Update();
}

} // namespace GameFramework
