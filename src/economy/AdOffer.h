#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <functional>
#include <string_view>

// Ads are offered to who plays alone: the game stands still meanwhile, and most rewards only help a host.
class AdsFeatures {
public:
    static bool Enabled();
};

// Something that the player has chosen to get by looking at an ad:
//     AdOffer::OnTaken(AdOffer{"boat_next_island", [] { … }});
// AdsManager shows the ad. The reward comes when the player has seen all of the ad. Whatever the reward needs may be gone by
// then, so the reward keeps Refs.
struct AdOffer {
    std::string_view eventName; // what analytics calls it
    std::function<void()> reward;

    static inline Static<Event<const AdOffer&>> OnTaken;
};
