#pragma once
#include "engine/sound/SampleBuffer.h"
#include <functional>

struct Track;

// Makes the samples of recipes on threads of its own. They are kept between starts.
class SoundMaker {
public:
    using Make = std::function<Track()>;

    // Samples that are made once somebody wants to hear them. The hash is that of everything they depend on.
    static std::shared_ptr<SampleBuffer> Later(int channels, int frames, uint64_t hash, Make make);
    // Before all others, unless they are ready or under way.
    static void Hurry(const SampleBuffer& samples);
    // Short ones also before anybody asks for them, so that nothing comes late.
    static void WorkAhead();
};
