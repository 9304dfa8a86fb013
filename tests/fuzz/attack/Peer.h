#pragma once
#include "support/GameWorld.h"
#include <atomic>

// A game that has a process of its own, and runs in real time.
class Peer {
public:
    static inline std::atomic<int>* HostFrames = nullptr; // in memory that all processes share

    explicit Peer(uint16_t port);

    // Both run until the player is there, and return false if that takes too many frames of the host.
    bool Host();
    bool Join();
    void Leave();
    bool IsPlaying() const;
    // Runs a frame. Returns the processor time of this thread in milliseconds, so other programs don't count.
    double Frame();

private:
    bool Begin();

    GameWorld _game;
    bool _isHost = false;
};
