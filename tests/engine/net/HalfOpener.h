#pragma once
#include <cstdint>

// Begins connections with a host and completes none, all from one port.
class HalfOpener {
public:
    explicit HalfOpener(uint16_t hostPort);
    ~HalfOpener();
    HalfOpener(const HalfOpener&) = delete;

    void Begin(int connections);

private:
    int _socket;
    uint32_t _lastId = 0;
};
