#include "core/Playback.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include <cmath>

static constexpr double LongestDelay = 0.3, Reserve = 0.01; // seconds
// The delay covers the latest messages. When it is longer than needed, it shrinks by this share with each message.
static constexpr double Decline = 0.04;
// How much slower things are shown while the delay grows, and how much faster while it shrinks, as a share of normal
// speed.
static constexpr double SlewBack = 0.1, SlewAhead = 0.07;

double PlaybackClock::Time() const { return Network::TickTime() - _delay; }

void PlaybackClock::Advance() {
    double seconds = ::Time::Delta();
    _delay += std::clamp(_wantedDelay - _delay, -SlewAhead * seconds, SlewBack * seconds);
}

bool PlaybackClock::Hear(double last, double next) {
    double needed = Network::TickTime() - last + Reserve;
    if (next - last > _longestStep || needed > LongestDelay) return false;
    _wantedDelay = std::max(needed, _wantedDelay + (needed - _wantedDelay) * Decline);
    return true;
}

void PlaybackClock::TurnBackTo(double time) { _delay = Network::TickTime() - time; }

bool PlaybackClock::WasSetBack() {
    double last = std::exchange(_lastTickTime, Network::TickTime());
    return _lastTickTime < last;
}
