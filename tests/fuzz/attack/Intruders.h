#pragma once
#include <cstdint>

// A way to disturb the host at a port. Each runs in a process of its own until it is killed.
struct Intruder {
    const char* name;
    void (*run)(uint16_t port);
};

// Players who send all calls of the game with false arguments: other players' items and lives, places outside the
// world.
void Forge(uint16_t port);

void SendNothings(uint16_t port);
void CallWithoutEnd(uint16_t port);
void CallBeforeLogin(uint16_t port);
void KeepSilent(uint16_t port);
// Begins thousands of connections a second from one port, and completes none.
void BeginConnections(uint16_t port);
// Takes a place for as long as it can, and never plays.
void KeepSeats(uint16_t port);
void SendJunk(uint16_t port); // random bytes
