#pragma once
#include "engine/math/Vector.h"

class Item;

// How a living catch resists in the water: it rushes off this way and that, with rests in between in which line is won,
// until it is tired. The heavier, the longer that takes.
class CatchFight {
public:
    void Begin() { *this = {}; }
    // For each physics step, on the peer that has it on the line.
    void Struggle(Item& item, Vec3 tip);
    bool IsRushing() const { return _isRushing; }

private:
    void ChangeMind(const Item& item, Vec3 away);

    Vec3 _way;
    float _seconds = 0;  // until it changes its mind
    float _strength = 1; // that is left of it
    bool _isRushing = false;
};
