#pragma once
#include "engine/core/Format.h"
#include "engine/scene/Frame.h"
#include "engine/sound/Mixer.h"
#include "engine/sound/SampleBuffer.h"
#include <cmath>
#include <cstring>
#include <fstream>
#include <functional>
#include <gmock/gmock.h>
#include <sstream>
#include <unistd.h>

// Records the sound of some frames of 0.02 s.
struct Recording {
    std::vector<float> left, right;

    explicit Recording(float seconds, const std::function<void(int frame)>& eachFrame = {}) {
        std::string path = Format("{}recording{}.wav", testing::TempDir(), getpid());
        EXPECT_TRUE(Mixer::Record(path, seconds));
        for (int frame = 0; Mixer::IsRecording(); frame++) {
            if (eachFrame) eachFrame(frame);
            FrameLoop::Run(0.02f);
        }
        std::ifstream file(path, std::ios::binary);
        std::stringstream bytes;
        bytes << file.rdbuf();
        std::string text = bytes.str().substr(44);
        for (size_t i = 0; i + 4 <= text.size(); i += 4) {
            int16_t both[2];
            std::memcpy(both, &text[i], 4);
            left.push_back(static_cast<float>(both[0]) / 32768);
            right.push_back(static_cast<float>(both[1]) / 32768);
        }
    }

    static float Decibels(const std::vector<float>& samples, float from = 0, float to = 1000) {
        double sum = 1e-12, count = 0;
        size_t end = std::min(samples.size(), static_cast<size_t>(to * SampleRate));
        for (auto i = static_cast<size_t>(from * SampleRate); i < end; i++, count++)
            sum += samples[i] * samples[i];
        return static_cast<float>(10 * std::log10(sum / count));
    }
    // The sharpest corner of the wave. Every click has a sharp corner.
    static float Sharpest(const std::vector<float>& samples) {
        float sharpest = 0;
        for (size_t i = 2; i < samples.size(); i++)
            sharpest = std::max(sharpest, std::abs(samples[i] - 2 * samples[i - 1] + samples[i - 2]));
        return sharpest;
    }
};
