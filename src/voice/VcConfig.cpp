#include "voice/VcConfig.h"
#include <stdexcept>

FIELDS(VcConfig, application, framesize, signal, complexity, jitterTimeWindow, jitterMeanOffsetWindow,
       outputMinBufferSize)

static int PeriodMs(int framesize) {
    switch (framesize) {
    case OPUS_FRAMESIZE_10_MS:
        return 10;
    case OPUS_FRAMESIZE_20_MS:
        return 20;
    case OPUS_FRAMESIZE_40_MS:
        return 40;
    case OPUS_FRAMESIZE_ARG:
        throw std::invalid_argument("Voice frame size 'argument' is not supported.");
    case OPUS_FRAMESIZE_2_5_MS:
        throw std::invalid_argument("Voice frame size 2.5 ms is not supported.");
    case OPUS_FRAMESIZE_5_MS:
        throw std::invalid_argument("Voice frame size 5 ms is not supported.");
    case OPUS_FRAMESIZE_60_MS:
        throw std::invalid_argument("Voice frame size 60 ms is not supported.");
    case 5010:
        throw std::invalid_argument("Variable voice frame size is not supported.");
    default:
        throw std::invalid_argument("Unknown voice frame size.");
    }
}

void VcConfig::Init() {
    framePeriodMs = PeriodMs(framesize);
    framesPerSecond = 1000 / framePeriodMs;
    secondsPerFrame = static_cast<float>(framePeriodMs) / 1000;
    samplesPerFrame = SamplesPerSecond / framesPerSecond;
    framesPerClip = SamplesPerClip / samplesPerFrame;
}
