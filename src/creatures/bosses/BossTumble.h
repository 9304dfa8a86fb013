#pragma once
#include "engine/data/Record.h"

class Body;

// The whirling flight of a boss when its rage begins and when it dies.
struct BossTumble {
    RECORD(BossTumble)
    float Seconds = 1.5f;
    float UpVel = 1.5f, RandVel = 2; // metres a second
    float AngVel = 15;               // radians a second

    void Whirl(Body& body) const; // called in each step
};
