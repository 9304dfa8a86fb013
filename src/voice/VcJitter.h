#pragma once
#include <cstddef>
#include <vector>

struct VcConfig;

// How irregularly the frames of a voice arrive. The clocks of speaker and listener needn't agree.
class VcJitter {
public:
    explicit VcJitter(const VcConfig& config);
    // For each frame, with both clocks' seconds. Returns by how much arrivals have varied lately.
    float Update(double timestamp, double arrival);

private:
    struct Entry {
        double arrival = 0, offset = 0;
    };
    const double _timeWindow;
    std::vector<Entry> _entries; // the last ones, in turns
    size_t _count = 0;           // all so far
};
