#pragma once
#include "support/GameWorld.h"

// A game that has a process of its own, and runs in real time.
class Peer {
public:
    explicit Peer(uint16_t port);

    // Both run frames until the player is there, and return false if that takes too many.
    bool Host();
    bool Join();
    void Leave();
    bool IsPlaying() const;
    // Runs a frame. Returns the processor time of this thread in milliseconds, so other programs don't count.
    double Frame();

private:
    bool Begin();

    GameWorld _game;
};
