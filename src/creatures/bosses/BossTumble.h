#pragma once
#include "engine/data/Record.h"

class Body;

// Bosses whirl up through the air when they change their mind, and when they die.
struct BossTumble {
    RECORD(BossTumble)
    float Seconds = 1.5f;
    float UpVel = 1.5f, RandVel = 2; // metres a second
    float AngVel = 15;               // radians a second

    void Whirl(Body& body) const; // for one step
};
