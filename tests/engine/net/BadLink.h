#pragma once
#include "engine/math/Random.h"
#include <cstdint>
#include <string>
#include <vector>

// A line between one client and the host that loses, doubles and delays what passes. The same seed does the same to the
// same datagrams.
class BadLink {
public:
    struct Weather {
        float loss = 0;   // chance of a datagram; one in five losses takes the next few with it
        float echo = 0;   // chance to arrive twice
        int maxDelay = 0; // passes; so some overtake others
    };

    // `from` is the address that the host sees.
    BadLink(uint16_t hostPort, Weather weather, uint64_t seed, const std::string& from = "127.0.0.1");
    ~BadLink();
    BadLink(const BadLink&) = delete;

    uint16_t Port() const; // that the client joins
    void Pass();

    Weather weather;

private:
    struct Datagram {
        int to, passes;
        std::vector<char> bytes;
    };
    void Take(int from, int to);

    int _toClient, _toHost;
    std::vector<Datagram> _underway;
    Random _random;
    int _burst = 0;
};
