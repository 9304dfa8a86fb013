#pragma once
#include <array>
#include <cstddef>

// How irregularly the frames of a voice arrive. The clocks of speaker and listener needn't agree.
class VcJitter {
public:
    // For each frame, with both clocks' seconds. Returns by how much arrivals have varied lately.
    float Update(double timestamp, double arrival);

private:
    static constexpr size_t Remembered = 100;
    static constexpr double Window = 0.24; // seconds that count as lately

    struct Entry {
        double arrival = 0, offset = 0;
    };
    std::array<Entry, Remembered> _entries;
    size_t _count = 0; // all so far
};
