#pragma once
#include <memory>
#include <span>

// Removes everything from a sound that isn't a voice.
class Denoiser {
public:
    static constexpr int FrameSize = 480; // samples; a hundredth of a second

    // None if the game was built without the library: see cmake/Rnnoise.cmake.
    static std::unique_ptr<Denoiser> Create();
    virtual ~Denoiser() = default;

    virtual void Process(std::span<float, FrameSize> samples) = 0;
};
