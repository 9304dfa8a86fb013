#pragma once
#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include <string_view>

class Object;

// What is to be done next on the way through an island.
struct Objective {
    int island = 0, step = 0;
    int delivered = 0, goal = 0; // of what is being collected; goal 0: nothing is
    // Where to go for it, by the key of its name; none when that is anywhere.
    std::string_view label;
    Ref<Object> target;
    Vec3 place;           // without a target
    bool leadsOn = false; // to the next island

    bool operator==(const Objective&) const = default;
};

// The way through the five islands, of six steps each. Nothing of it is stored: where the players are on it shows in what
// islanders hold out, what lies about and who is being fought.
class IslandWalkthrough {
public:
    static constexpr int Islands = 5, LastIsland = Islands - 1, Steps = 6;
    static Objective Find(); // for this peer's player
};
