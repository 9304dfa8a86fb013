#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <functional>
#include <string_view>

// Ads are offered to who plays alone: the game stands still meanwhile, and most rewards only help a host.
class AdsFeatures {
public:
    static bool Enabled();
    static bool MayDeliver(); // also what has a price otherwise, a few times a day
};

// Something that the player has chosen to get by looking at an ad:
//     AdOffer::OnTaken(AdOffer{"boat_next_island", [] { … }});
// AdsManager shows the ad. The reward comes when the player has seen all of it; whatever it needs may be gone by then, so it
// keeps Refs.
struct AdOffer {
    std::string_view eventName; // what analytics calls it
    std::function<void()> reward;
    bool isDelivery = false; // has a price otherwise

    static inline Static<Event<const AdOffer&>> OnTaken;
};
