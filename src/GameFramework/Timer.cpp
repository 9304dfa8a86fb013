#include "GameFramework/Timer.h"

namespace GameFramework {

FIELDS(Timer)

template<class Wait> Routine Timer::Run(Wait wait, int times, std::function<void(int)> callback) {
    do {
        co_await wait;
        callback(times);
    } while (--times > 0);
}

static std::function<void(int)> WithoutCount(Timer::CallBack callback) {
    return [callback = std::move(callback)](int) { callback(); };
}

Routine Timer::FrameTicker(int times, CallBack callback) {
    return Instance()->Run(::NextFrame{}, times, WithoutCount(std::move(callback)));
}

Routine Timer::After(float seconds, CallBack callback) {
    return Instance()->Run(RealSeconds{seconds}, 1, WithoutCount(std::move(callback)));
}

Routine Timer::TimeLoop(float seconds, CallBack callback) {
    return Instance()->Run(Seconds{seconds}, Forever, WithoutCount(std::move(callback)));
}

Routine Timer::Ticker(float gap, int times, std::function<void(int)> callback) {
    return Instance()->Run(Seconds{gap}, std::max(times, 1), std::move(callback));
}

} // namespace GameFramework
