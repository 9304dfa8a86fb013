/*
 * Mixes the ordered voices into stereo blocks and reports how far each one has come. Order hands
 * over the orders of all voices with a number; RunBlock reads them once for each block, picks the
 * voices to be heard, moves the voices on and then publishes the number. Render copies blocks out
 * in pieces of any size, while Skip moves the voices on without sound. Gains glide over a block,
 * so that stops and changes don't click.
 */
#include "engine/sound/VoiceMix.h"
#include <algorithm>
#include <cmath>

static constexpr uint32_t Ended = ~0u;
static constexpr float Inaudible = 0.0001f;
static constexpr float MixCeiling = 0.97f;     // a mix that is louder is turned down as a whole
static constexpr float PeakFalloff = 0.99995f; // for each sample: after a peak, the mix needs half a second to recover

float VoiceGains::Loudest() const { return std::abs(direct) + std::max(std::abs(left), std::abs(right)); }

void VoiceMix::Report(int index, uint32_t id, uint32_t frame) {
    // Id and frame share one atomic value, so a reader can't take the frame of one sound for that
    // of another.
    _reports[index].store(uint64_t{id} << 32 | frame, std::memory_order_release);
}

uint32_t VoiceMix::Order(const Orders& orders) {
    _orders.Write({orders, ++_lastOrder});
    return _lastOrder;
}

bool VoiceMix::HasFollowed(uint32_t order) const {
    // The signed difference stays right when the numbers wrap: 2 followed and 4294967294 asked for
    // give 4.
    return static_cast<int32_t>(_followed.load(std::memory_order_acquire) - order) >= 0;
}

bool VoiceMix::HasEnded(int voice, uint32_t id) const {
    return _reports[voice].load(std::memory_order_acquire) == (uint64_t{id} << 32 | Ended);
}

int VoiceMix::FrameOf(int voice, uint32_t id) const {
    uint64_t report = _reports[voice].load(std::memory_order_acquire);
    // For a sound that is over, Ended turns into -1 as well.
    return report >> 32 == id ? static_cast<int>(static_cast<uint32_t>(report)) : -1;
}

void VoiceMix::Render(float* out, int frames) {
    while (frames > 0) {
        if (_rest == 0) RunBlock(true);
        int count = std::min(_rest, frames);
        // _rest counts the frames at the end of the block that haven't been handed out yet.
        out = std::copy_n(_block[Block - _rest], count * 2, out);
        _rest -= count;
        frames -= count;
    }
}

void VoiceMix::Skip(int frames) {
    while (frames > _rest) {
        frames -= _rest;
        RunBlock(false);
    }
    _rest -= frames;
}

void VoiceMix::RunBlock(bool heard) {
    const auto& [orders, number] = _orders.Read();
    std::fill(&_block[0][0], &_block[0][0] + Block * 2, 0.0f);
    if (heard) ChooseAudible(orders);
    // A voice whose order is gone must still run, or it would break off instead of fading out.
    for (int i = 0; i < MaxVoices; i++)
        if (orders[i].id || _voices[i].order.id) RunVoice(i, orders[i], _audible[i], heard);
    if (heard) Limit();
    _rest = Block;
    // Stored after the reports, so that whoever sees this number also sees the reports of this
    // block.
    _followed.store(number, std::memory_order_release);
}

void VoiceMix::ChooseAudible(const Orders& orders) {
    uint16_t candidates[MaxVoices];
    int count = 0;
    _audible.fill(false);
    for (int i = 0; i < MaxVoices; i++)
        if (orders[i].id && orders[i].gains.Loudest() > Inaudible)
            candidates[count++] = static_cast<uint16_t>(i);
    if (count > MaxAudible) {
        // Brings the first MaxAudible to the front without sorting them. A smaller priority number
        // wins, then the louder voice. The others run on in silence and keep their place in the
        // sound.
        std::nth_element(candidates, candidates + MaxAudible, candidates + count, [&](int a, int b) {
            if (orders[a].priority != orders[b].priority) return orders[a].priority < orders[b].priority;
            return orders[a].gains.Loudest() > orders[b].gains.Loudest();
        });
        count = MaxAudible;
    }
    for (int i = 0; i < count; i++) _audible[candidates[i]] = true;
}

void VoiceMix::RunVoice(int index, const VoiceOrder& order, bool audible, bool heard) {
    Voice& voice = _voices[index];
    if (!voice.order.sound) { // the voice plays nothing, or its sound is over
        // The id stays when a sound is over, so an order that is still there doesn't start it
        // again.
        if (order.id == voice.order.id) return;
        // A voice that begins in the middle of a sound fades in.
        voice = {order, static_cast<double>(order.frame),
                 audible && order.frame == 0 ? order.gains : VoiceGains()};
        if (!order.id) return;
    }
    // Another id ends the sound: it fades out during this block, and the new one begins with the
    // next.
    bool ends = order.id != voice.order.id;
    if (!ends) voice.order = order;
    const SampleBuffer& sound = *voice.order.sound;
    // The voice waits at its place until its samples are ready. When skipping, it moves on
    // regardless, as the length is known beforehand.
    if (heard && !sound.IsReady() && !ends) return;

    VoiceGains to = audible && !ends ? order.gains : VoiceGains();
    float pitch = std::clamp(voice.order.pitch, 0.0f, MaxPitch);
    if (heard && sound.IsReady() && (voice.gains.Loudest() > 0 || to.Loudest() > 0))
        AddSamples(voice, pitch, to);
    voice.gains = to;
    voice.position += double{pitch} * Block;
    if (voice.order.loop) voice.position = std::fmod(voice.position, sound.frames);
    bool isOver = voice.position >= sound.frames;
    Report(index, voice.order.id, isOver ? Ended : static_cast<uint32_t>(voice.position));
    if (ends || isOver) voice.order.sound = nullptr;
}

// The value between the middle two of four neighbouring samples, on a cubic curve through all four.
static float Interpolate(const float* s, float t) {
    // Samples 0, 1, 2, 3 and t = 0.5 give a = 2 and b = c = 0, so the result is 1.5.
    float a = s[2] - s[0], b = 2 * s[0] - 5 * s[1] + 4 * s[2] - s[3], c = 3 * (s[1] - s[2]) + s[3] - s[0];
    return s[1] + 0.5f * t * (a + t * (b + t * c));
}

// Two filters in a row, each of which follows its input slowly.
static void Soften(float* samples, int count, float dullness, float (&soft)[2]) {
    if (dullness == 0) {
        // Remembers the last sample, so that a filter that sets in later goes on from there
        // without a jump.
        soft[0] = soft[1] = samples[count - 1];
        return;
    }
    auto [first, second] = soft;
    for (int i = 0; i < count; i++) {
        first = samples[i] + (first - samples[i]) * dullness;
        second = first + (second - first) * dullness;
        samples[i] = second;
    }
    soft[0] = first;
    soft[1] = second;
}

void VoiceMix::AddSamples(Voice& voice, float pitch, VoiceGains to) {
    static constexpr uint32_t Part = 1 << 20;
    static constexpr int MaxSource = static_cast<int>(Block * MaxPitch) + 4;
    float source[MaxSource], samples[2][Block];
    const SampleBuffer& sound = *voice.order.sound;
    int first = static_cast<int>(voice.position);
    double offset = voice.position - first;
    for (int channel = 0; channel < sound.channels; channel++) {
        float* out = samples[channel];
        if (pitch == 1 && offset == 0) {
            sound.Copy(first, Block, channel, voice.order.loop, out);
            continue;
        }
        // Positions count in parts of 2^-20 frames: whole numbers are several times faster here.
        auto at = static_cast<uint32_t>(offset * Part), step = static_cast<uint32_t>(pitch * Part);
        // Starts one frame early, since Interpolate reads one sample before its place and two
        // after. If the last place is 255, it needs 259 samples.
        sound.Copy(first - 1, static_cast<int>((at + step * (Block - 1)) / Part) + 4, channel,
                   voice.order.loop, source);
        for (int i = 0; i < Block; i++, at += step)
            out[i] = Interpolate(source + at / Part, static_cast<float>(static_cast<int>(at % Part)) / Part);
    }
    for (int channel = 0; channel < sound.channels; channel++)
        Soften(samples[channel], Block, voice.order.dullness, voice.soft[channel]);
    const float* left = samples[0];
    // With one channel, this is the left one again.
    const float* right = samples[sound.channels - 1];
    VoiceGains from = voice.gains;
    for (int i = 0; i < Block; i++) {
        // Reaches 1 at the last frame, so the next block starts from exactly the gains at which
        // this one ends.
        float t = static_cast<float>(i + 1) / Block, mean = 0.5f * (left[i] + right[i]);
        float direct = from.direct + (to.direct - from.direct) * t;
        _block[i][0] += direct * left[i] + (from.left + (to.left - from.left) * t) * mean;
        _block[i][1] += direct * right[i] + (from.right + (to.right - from.right) * t) * mean;
    }
}

void VoiceMix::Limit() {
    for (auto& [left, right] : _block) {
        // The peak rises at once and sinks slowly. At 1.94 both sides are halved, and their
        // balance stays as it was.
        _peak = std::max({std::abs(left), std::abs(right), _peak * PeakFalloff});
        if (_peak <= MixCeiling) continue;
        left *= MixCeiling / _peak;
        right *= MixCeiling / _peak;
    }
}
