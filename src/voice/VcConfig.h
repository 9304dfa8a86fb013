#pragma once
#include "engine/data/Record.h"
#include "engine/sound/SampleBuffer.h"
#include <opus/opus_defines.h>

// How voices are recorded, made small and played. Everybody in a session needs the same size of frames.
struct VcConfig {
    RECORD(VcConfig)
    static constexpr int SamplesPerSecond = SampleRate;
    static constexpr int SamplesPerClip = SamplesPerSecond; // that a voice is played from, round and round

    // As the codec numbers them.
    int application = OPUS_APPLICATION_VOIP;
    int framesize = OPUS_FRAMESIZE_20_MS;
    int signal = OPUS_SIGNAL_VOICE;

    int complexity = 10;              // 0 is fast, 10 sounds best
    float jitterTimeWindow = 0.24f;   // seconds that count as lately
    int jitterMeanOffsetWindow = 100; // frames
    float outputMinBufferSize = 2;    // frames that are ready before they are heard

    // Reckons the rest. Throws when frames can't have that size.
    void Init();

    int framePeriodMs = 0, framesPerSecond = 0, samplesPerFrame = 0, framesPerClip = 0;
    float secondsPerFrame = 0;
};
