#pragma once
#include "engine/sound/SampleBuffer.h"
#include <functional>

struct Track;

// Makes the samples of recipes on threads of its own, and keeps them on disk for the next start.
class SoundMaker {
public:
    using Make = std::function<Track()>;

    // Samples that are only made when they are needed. `hash` must depend on everything that changes them.
    static std::shared_ptr<SampleBuffer> Later(int channels, int frames, float gain, uint64_t hash,
                                               Make make);
    // Lets these samples be made next.
    static void Hurry(const SampleBuffer& samples);
    // From now on, short sounds are made before anybody needs them, so that none is late.
    static void WorkAhead();
};
