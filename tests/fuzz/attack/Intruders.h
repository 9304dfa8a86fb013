#pragma once
#include <cstdint>

// Each is a process of its own that troubles the host at a port until it is ended.
struct Intruder {
    const char* name;
    void (*run)(uint16_t port);
};

// Players who ask for whatever the game's calls can say: things and lives of others, places beyond the world.
void Forge(uint16_t port);

// Nothing of the game: bytes at its port.
void SendNothings(uint16_t port);
void CallWithoutEnd(uint16_t port);
void CallBeforeLogin(uint16_t port);
void KeepSilent(uint16_t port);
void SendJunk(uint16_t port);
