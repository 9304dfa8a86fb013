#pragma once
#include "support/GameWorld.h"

// A game that has its process for itself and runs by the clock on the wall.
class Peer {
public:
    explicit Peer(uint16_t port);

    void Host() { _game.Host(); }
    // Tries it for some seconds.
    bool Join();
    void Leave();
    bool IsPlaying() const;
    // What the frame took of this thread's time, in milliseconds; others on a busy machine don't count.
    double Frame();

private:
    GameWorld _game;
};
