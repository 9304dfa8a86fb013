#pragma once
#include "engine/sound/Latest.h"
#include "engine/sound/SampleBuffer.h"
#include <array>
#include <cstdint>

// How loud a voice comes out: its channels as they are, and their mean into either ear.
struct VoiceGains {
    float direct = 0, left = 0, right = 0;

    VoiceGains operator*(float factor) const { return {direct * factor, left * factor, right * factor}; }
    float Loudest() const;
};

// What the game wants to hear on one of the voices.
struct VoiceOrder {
    uint32_t id = 0; // another one than before: that sound fades out, and this one begins
    const SampleBuffer* sound = nullptr;
    VoiceGains gains;
    float pitch = 1;
    bool loop = false;
    uint8_t priority = 128; // of too many voices those with the lowest numbers are heard
    int frame = 0;          // where it begins
};

// Mixes voices into stereo. The game orders as a whole what is to be heard, once a frame; the sound card's thread takes
// the newest order and never waits or allocates. Every change of loudness glides, so that nothing clicks.
class VoiceMix {
public:
    static constexpr int MaxVoices = 256, MaxAudible = 64;
    static constexpr float MaxPitch = 8;
    using Orders = std::array<VoiceOrder, MaxVoices>;

    // ---- For the game
    // Returns the number of this order.
    uint32_t Order(const Orders& orders);
    // From then on nothing is heard, or read, that the order doesn't hold.
    bool HasFollowed(uint32_t order) const;
    bool HasEnded(int voice, uint32_t id) const;
    // Where it is; -1 when it hasn't begun yet or has ended.
    int FrameOf(int voice, uint32_t id) const;

    // ---- For whoever plays it, one thread at a time
    // `out` takes left and right in turn.
    void Render(float* out, int frames);
    // Time passes, but nobody listens.
    void Skip(int frames);

private:
    static constexpr int Block = 256;
    struct Voice {
        VoiceOrder order; // as it was last followed
        double position = 0;
        VoiceGains gains;
    };

    void RunBlock(bool heard);
    void RunVoice(int index, const VoiceOrder& order, bool audible, bool heard);
    void AddSamples(const Voice& voice, float pitch, VoiceGains to);
    void ChooseAudible(const Orders& orders);
    void Limit();
    void Report(int index, uint32_t id, uint32_t frame);

    struct Numbered {
        Orders orders;
        uint32_t number = 0;
    };
    Latest<Numbered> _orders;
    uint32_t _lastOrder = 0;
    std::atomic<uint32_t> _followed = 0;
    std::array<std::atomic<uint64_t>, MaxVoices> _reports{}; // id and frame
    std::array<Voice, MaxVoices> _voices;
    std::array<bool, MaxVoices> _audible{};
    float _block[Block][2] = {};
    int _rest = 0; // frames of the block that nobody has taken yet
    float _peak = 0;
};
