#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include <string_view>

class Object;

// What the players should do next on an island.
struct Objective {
    int island = 0, step = 0;
    int delivered = 0, goal = 0; // items to collect; goal 0: there is nothing to collect
    // Names the place to go to, by a text's key. Empty if any place will do.
    std::string_view label;
    Ref<Object> target;
    Vec3 place;            // used if there is no target
    bool leadsOn = false;  // the place leads to the next island
    bool isReward = false; // an islander holds out a reward there
    bool isToCast = false; // the players have to fish in deep water, so there is no place to go to

    bool operator==(const Objective&) const = default;
};

// The way through the five islands, in six steps each. Nothing is stored: the step follows from the rewards that
// islanders hold out, the items on the island and the boss that is there.
class IslandWalkthrough {
public:
    static constexpr int Islands = 5, LastIsland = Islands - 1, Steps = 6;
    static Objective Find(); // the next objective of this device's player
};
