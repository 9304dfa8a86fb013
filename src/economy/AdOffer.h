#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <functional>
#include <string_view>

// Ads are offered only to players who play alone: the game stops while an ad runs, and most rewards only work on the
// host.
class AdsFeatures {
public:
    static bool Enabled();
};

// Something that the player has chosen to get by watching an ad:
//     AdOffer::OnTaken(AdOffer{"boat_next_island", [] { … }});
// AdsManager shows the ad and gives the reward when the player has seen all of it. By then the objects that the reward
// needs may be gone, so the reward keeps Refs to them.
struct AdOffer {
    std::string_view eventName; // name of the event in the analytics
    std::function<void()> reward;

    static inline Static<Event<const AdOffer&>> OnTaken;
};
