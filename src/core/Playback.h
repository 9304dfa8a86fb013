#pragma once
#include <algorithm>
#include <utility>
#include <vector>

// By how much a thing that another peer moves is shown later than it was so: just enough that the next message has
// nearly always come by then.
class PlaybackClock {
public:
    // Messages farther apart than this (s) mean that the thing was at rest in between.
    explicit PlaybackClock(double longestStep) : _longestStep(longestStep) {}

    double Time() const; // what is shown now was so then, by the clock that all peers share; in seconds
    void Advance();      // once a frame
    // News of the time `next` has come, after that of the time `last`. False if nothing ought to have come in between.
    bool Hear(double last, double next);
    void TurnBackTo(double time);

private:
    double _longestStep;
    double _delay = 0.06, _wantedDelay = 0.06;
};

// Shows a thing that another peer moves. It moves evenly, however unevenly the messages about it come. T is a pose in any
// space, with a function Lerp.
template<class T> class Playback {
public:
    explicit Playback(double longestStep) : _clock(longestStep) {}

    bool IsEmpty() const { return _told.empty(); }
    bool IsOver() const { return IsEmpty() || _clock.Time() >= _told.back().time; } // the last pose is shown
    const T& Last() const { return _told.back().pose; }

    // It is shown there now, whatever was told before.
    void Place(const T& pose) { _told.assign(1, {pose, _clock.Time()}); }
    // Another peer tells that it was there then, after it had rested.
    void Add(const T& pose, double time, bool hasRested = false);
    template<class Change> void ForEach(Change change) {
        for (Told& told : _told) change(told.pose);
    }
    T Next(); // where to show it in this frame

private:
    static constexpr double LeastStep = 0.03; // seconds for the way to a pose that came far too late

    struct Told {
        T pose;
        double time;
    };
    PlaybackClock _clock;
    std::vector<Told> _told;
    double _newest = 0;
};

template<class T> void Playback<T>::Add(const T& pose, double time, bool hasRested) {
    time = std::min(time, _clock.Time() + 1); // a lie about the future would silence what comes next
    if (time <= _newest) return;              // a newer one has overtaken it
    double newest = std::exchange(_newest, time);
    bool isLate = !hasRested && _clock.Hear(newest, time);
    if (IsEmpty()) return Place(pose);
    // It stands at the last pose already. Either this one is late, or the thing was at rest and sets out now.
    double& last = _told.back().time;
    if (IsOver() && isLate) _clock.TurnBackTo(last);
    last = std::max(last, _clock.Time());
    _told.push_back({pose, std::max(time, last + LeastStep)});
}

template<class T> T Playback<T>::Next() {
    _clock.Advance();
    double time = _clock.Time();
    while (_told.size() > 1 && _told[1].time <= time) _told.erase(_told.begin());
    const Told& from = _told.front();
    if (_told.size() == 1 || time <= from.time) return from.pose;
    return Lerp(from.pose, _told[1].pose,
                static_cast<float>((time - from.time) / (_told[1].time - from.time)));
}
