#pragma once
#include "engine/sound/Latest.h"
#include "engine/sound/SampleBuffer.h"
#include <array>
#include <cstdint>

// How loud a voice is: `direct` is for its channels as they are, `left` and `right` for their mean in each ear.
struct VoiceGains {
    float direct = 0, left = 0, right = 0;

    VoiceGains operator*(float factor) const { return {direct * factor, left * factor, right * factor}; }
    float Loudest() const;
};

// Tells one of the voices what to play.
struct VoiceOrder {
    uint32_t id = 0; // with a new id, the old sound fades out and this one begins
    const SampleBuffer* sound = nullptr;
    VoiceGains gains;
    float pitch = 1;
    float dullness = 0; // 0 to 1: how many of the high tones are lost
    bool loop = false;
    uint8_t priority = 128; // when there are too many voices, those with the lowest numbers are heard
    int frame = 0;          // frame of the sound at which the voice begins
};

// Mixes voices into stereo. Once a frame, the game gives one order for all voices. The sound card's thread follows the
// newest order, and never waits or allocates. Loudness always changes gradually, so that nothing clicks.
class VoiceMix {
public:
    static constexpr int MaxVoices = 256, MaxAudible = 64;
    static constexpr float MaxPitch = 8;
    using Orders = std::array<VoiceOrder, MaxVoices>;

    // ---- For the game
    // Returns the number of this order.
    uint32_t Order(const Orders& orders);
    // True when the mix follows this order: no sound that isn't in it is read any more.
    bool HasFollowed(uint32_t order) const;
    bool HasEnded(int voice, uint32_t id) const;
    // The frame that the voice plays; -1 if it hasn't begun yet or has ended.
    int FrameOf(int voice, uint32_t id) const;

    // ---- For the thread that plays the mix; only one at a time
    // `out` takes left and right in turn.
    void Render(float* out, int frames);
    // Lets time pass without making sound.
    void Skip(int frames);

private:
    static constexpr int Block = 256;
    struct Voice {
        VoiceOrder order; // the last one that the voice has followed
        double position = 0;
        VoiceGains gains;
        float soft[2][2] = {}; // the last sample of each channel after the first and the second filter
    };

    void RunBlock(bool heard);
    void RunVoice(int index, const VoiceOrder& order, bool audible, bool heard);
    void AddSamples(Voice& voice, float pitch, VoiceGains to);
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
    int _rest = 0; // frames of the block that Render hasn't returned yet
    float _peak = 0;
};
