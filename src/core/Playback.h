#pragma once
#include <algorithm>
#include <utility>
#include <vector>

// Things that another peer moves are shown with a delay. This clock keeps the delay just long enough that the next
// message has nearly always arrived in time.
class PlaybackClock {
public:
    // A gap between messages longer than this (s) means that the thing was at rest.
    explicit PlaybackClock(double longestStep) : _longestStep(longestStep) {}

    double Time() const; // seconds on the clock that all peers share: the moment that is shown now
    void Advance();      // once a frame
    // A message about the time `next` has arrived; the one before was about `last`. Returns false after a pause in
    // which no message was due.
    bool Hear(double last, double next);
    void TurnBackTo(double time);
    // Whether the shared clock was set back since the last call, as it is after the host stood still.
    bool WasSetBack();

private:
    double _longestStep;
    double _delay = 0.06, _wantedDelay = 0.06;
    double _lastTickTime = 0;
};

// Shows a thing that another peer moves. The thing moves evenly, even if messages arrive unevenly. T is a pose in any
// space, with a function Lerp.
template<class T> class Playback {
public:
    explicit Playback(double longestStep) : _clock(longestStep) {}

    bool IsEmpty() const { return _told.empty(); }
    bool IsOver() const { return IsEmpty() || _clock.Time() >= _told.back().time; } // the last pose is shown
    const T& Last() const { return _told.back().pose; }

    // Shows the thing at this pose from now on, and forgets earlier messages.
    void Place(const T& pose) { _told.assign(1, {pose, _clock.Time()}); }
    // Adds a pose from another peer's message. `hasRested`: the thing was at rest before it.
    void Add(const T& pose, double time, bool hasRested = false);
    template<class Change> void ForEach(Change change) {
        for (Told& told : _told) change(told.pose);
    }
    T Next(); // the pose for this frame

private:
    // Seconds; the shortest move to a pose that arrived far too late.
    static constexpr double LeastStep = 0.03;

    // After the clock was set back, earlier messages would be shown only when it reaches their time again.
    void FollowClock() {
        if (!_clock.WasSetBack() || IsEmpty()) return;
        Place(T(Last()));
        _newest = 0;
    }

    struct Told {
        T pose;
        double time;
    };
    PlaybackClock _clock;
    std::vector<Told> _told;
    double _newest = 0;
};

template<class T> void Playback<T>::Add(const T& pose, double time, bool hasRested) {
    FollowClock();
    time = std::min(time, _clock.Time() + 1); // a false time far ahead would block all later messages
    if (time <= _newest) return;              // a newer message has already arrived
    double newest = std::exchange(_newest, time);
    bool isLate = !hasRested && _clock.Hear(newest, time);
    if (IsEmpty()) return Place(pose);
    // The thing already stands at the last pose. Either this message is late, or the thing was at rest and starts now.
    double& last = _told.back().time;
    if (IsOver() && isLate) _clock.TurnBackTo(last);
    last = std::max(last, _clock.Time());
    _told.push_back({pose, std::max(time, last + LeastStep)});
}

template<class T> T Playback<T>::Next() {
    FollowClock();
    _clock.Advance();
    double time = _clock.Time();
    while (_told.size() > 1 && _told[1].time <= time) _told.erase(_told.begin());
    const Told& from = _told.front();
    if (_told.size() == 1 || time <= from.time) return from.pose;
    return Lerp(from.pose, _told[1].pose,
                static_cast<float>((time - from.time) / (_told[1].time - from.time)));
}
