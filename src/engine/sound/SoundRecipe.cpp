/*
 * Reads and checks recipes, and plays their layers into a track of samples. Play adds the layers
 * first, then echo and reverb over their sum, and sets the loudness last. In a loop, what rings
 * past the end goes through FoldEnd, while layers that sound throughout are made apart by
 * AddThroughout. Duration estimates the tail; both the limit in Read and the size of the track
 * rest on it.
 */
#include "engine/sound/SoundRecipe.h"
#include "engine/data/Asset.h"
#include "engine/sound/Effects.h"
#include "engine/sound/SampleBuffer.h"

FIELDS(LayerRepeat, count, every, scatter, vary, pitch, gain)
FIELDS(SoundLayer, wave, pitch, gain, at, attack, decay, sustain, release, length, color, partials, fm,
       vibrato, tremolo, wander, lowPass, highPass, bandPass, resonance, formants, pan, width, repeat)
FIELDS(SoundRecipe, base, seed, loudness, boost, volume, pause, transpose, bright, stereo, loop, layers,
       drive, echo, reverb)

static constexpr float LongestSound = 120; // seconds
static constexpr float LoudMoment = 0.05f; // seconds that the ear needs to notice how loud a sound is

bool SoundRecipe::Read(const Json& json, ReadContext& context) {
    if (!ReadWithBase(TypeInfo, this, json, context, ".sound.json")) return false;
    if (layers.empty()) return context.Report(json, "a sound needs layers");
    for (const SoundLayer& layer : layers)
        if (layer.wave < Wave::White && layer.pitch.keys.empty())
            return context.Report(json, "a layer that is a tone needs a pitch");
    if (std::max(loop, Duration()) > LongestSound) return context.Report(json, "the sound is too long");
    return true;
}

// The length with the echo after the last layer.
float SoundRecipe::Duration() const {
    float seconds = 0;
    for (const SoundLayer& layer : layers) seconds = std::max(seconds, DurationOf(layer));
    // Counts the echoes until 0.03 is left: [0.25, 0.5] gives about 5.06 echoes, or 1.27 seconds.
    // The limit of 0.9 matters for a gain of 1, whose logarithm is 0 and can't be divided by.
    if (echo.y > 0) seconds += echo.x * std::log(0.03f) / std::log(std::min(echo.y, 0.9f));
    if (reverb.x > 0) seconds += reverb.y * 0.6f;
    return seconds;
}

int SoundRecipe::Frames() const { return static_cast<int>((loop > 0 ? loop : Duration()) * SampleRate); }

Track SoundRecipe::Play() const {
    auto frames = static_cast<size_t>(Frames());
    // In a loop, the tail may be longer than the loop itself, and FoldEnd needs all of it.
    Track track(stereo, std::max(frames, static_cast<size_t>(Duration() * SampleRate)));
    // The layers draw from this one generator in turn, so a new layer in front changes the random
    // numbers of those behind it.
    Random random(static_cast<uint64_t>(seed));
    Note note;
    note.pitch = std::exp2(transpose / 12);
    for (const SoundLayer& layer : layers)
        if (!SoundsThroughout(layer)) AddLayer(layer, note, random, track);
    if (echo.y > 0) AddEcho(track, echo.x, echo.y);
    if (reverb.x > 0) AddReverb(track, reverb.x, reverb.y, track);
    if (loop > 0) {
        FoldEnd(track, frames);
        // Comes after echo and reverb, so the steady layers get neither.
        AddThroughout(note, random, track);
    }
    if (drive > 0) Distort(track, drive);
    if (bright != 0) Brighten(track, bright);
    // Distort and Brighten change the level, so the loudness is set after them.
    SetLoudness(track, loudness, LoudMoment);
    return track;
}

bool SoundRecipe::SoundsThroughout(const SoundLayer& layer) const {
    return loop > 0 && layer.length <= 0 && layer.repeat.count == 1;
}

void SoundRecipe::AddThroughout(const Note& note, Random& random, Track& track) const {
    size_t frames = track.Frames();
    Track steady(stereo, frames + frames / 4);
    for (SoundLayer layer : layers) {
        if (!SoundsThroughout(layer)) continue;
        // Without a length, the layer would end after attack and decay. No attack and a full
        // sustain keep its level at 1, so that no rise or fall marks each round.
        layer.length = static_cast<float>(steady.Frames()) / SampleRate;
        layer.attack = 0;
        layer.sustain = 1;
        AddLayer(layer, note, random, steady);
    }
    BlendEnd(steady, frames);
    for (size_t i = 0; i < frames; i++) {
        track.left[i] += steady.left[i];
        if (stereo) track.right[i] += steady.right[i];
    }
}
