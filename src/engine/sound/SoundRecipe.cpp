#include "engine/sound/SoundRecipe.h"
#include "engine/sound/Effects.h"
#include "engine/sound/RecipeBase.h"
#include "engine/sound/SampleBuffer.h"

FIELDS(LayerRepeat, count, every, scatter, vary, pitch, gain)
FIELDS(SoundLayer, wave, pitch, gain, at, attack, decay, sustain, release, length, color, partials, fm,
       vibrato, tremolo, wander, lowPass, highPass, bandPass, resonance, formants, pan, width, repeat)
FIELDS(SoundRecipe, base, seed, loudness, transpose, stereo, loop, layers, drive, echo, reverb)

static constexpr int LongestSound = 120;   // seconds
static constexpr float LoudMoment = 0.05f; // as the ear needs it to tell how loud something is

bool SoundRecipe::Read(const Json& json, ReadContext& context) {
    if (!ReadWithBase(json, context, *this, ".sound.json")) return false;
    if (layers.empty()) return context.Report(json, "a sound needs layers");
    for (const SoundLayer& layer : layers)
        if (layer.wave < Wave::White && layer.pitch.keys.empty())
            return context.Report(json, "a layer that is a tone needs a pitch");
    if (Frames() > LongestSound * SampleRate) return context.Report(json, "the sound is too long");
    return true;
}

int SoundRecipe::Frames() const {
    float seconds = loop;
    if (loop <= 0) {
        for (const SoundLayer& layer : layers) seconds = std::max(seconds, DurationOf(layer));
        if (echo.y > 0) seconds += echo.x * std::log(0.03f) / std::log(std::min(echo.y, 0.9f));
        if (reverb.x > 0) seconds += reverb.y * 0.6f;
    }
    return static_cast<int>(seconds * SampleRate);
}

Track SoundRecipe::Play() const {
    auto frames = static_cast<size_t>(Frames()), overlap = loop > 0 ? frames / 4 : 0;
    Track track(stereo, frames + overlap);
    Random random(static_cast<uint64_t>(seed));
    Note note;
    note.pitch = std::exp2(transpose / 12);
    for (SoundLayer layer : layers) {
        if (loop > 0 && layer.length <= 0 && layer.repeat.count == 1) {
            layer.length = static_cast<float>(frames + overlap) / SampleRate;
            layer.attack = 0;
            layer.sustain = 1;
        }
        AddLayer(layer, note, random, track);
    }
    if (drive > 0) Distort(track, drive);
    if (echo.y > 0) AddEcho(track, echo.x, echo.y);
    if (reverb.x > 0) AddReverb(track, reverb.x, reverb.y, track);
    if (loop > 0) CloseLoop(track, frames);
    SetLoudness(track, loudness, LoudMoment);
    return track;
}
