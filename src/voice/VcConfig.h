#pragma once
#include "engine/data/Record.h"
#include "engine/sound/SampleBuffer.h"
#include <opus/opus_defines.h>

// How voices are recorded, compressed and played. All peers of a session need the same frame size.
struct VcConfig {
    RECORD(VcConfig)
    static constexpr int SamplesPerSecond = SampleRate;
    // Length of the clip in which a voice is played in a loop.
    static constexpr int SamplesPerClip = SamplesPerSecond;

    // With the numbers of the codec library.
    int application = OPUS_APPLICATION_VOIP;
    int framesize = OPUS_FRAMESIZE_20_MS;
    int signal = OPUS_SIGNAL_VOICE;

    int complexity = 10;            // 0 is fast, 10 sounds best
    float jitterTimeWindow = 0.24f; // seconds; only frames that arrived within this time count for the jitter
    int jitterMeanOffsetWindow = 100; // frames
    float outputMinBufferSize = 2;    // frames that are collected before playing starts

    // Computes the fields below. Throws an exception if the frame size isn't possible.
    void Init();

    int framePeriodMs = 0, framesPerSecond = 0, samplesPerFrame = 0, framesPerClip = 0;
    float secondsPerFrame = 0;
};
