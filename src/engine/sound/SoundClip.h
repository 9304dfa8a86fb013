#pragma once
#include "engine/data/Asset.h"
#include "engine/sound/SampleBuffer.h"
#include <span>

// A sound that an AudioSource can play. Files like data/Sounds/Water/Splash.sound.json tell how to make it
// (SoundRecipe.h). Another thread makes the samples.
class SoundClip : public Asset {
public:
    static const AssetKind Kind;

    // A silent clip of one channel that is written while it plays, such as somebody's voice.
    explicit SoundClip(int frames);
    explicit SoundClip(std::shared_ptr<SampleBuffer> samples, float volume = 1, float pause = 0)
        : _samples(std::move(samples)), _volume(volume), _pause(pause) {}

    // Seconds; known before the samples are.
    float Length() const { return static_cast<float>(_samples->frames) / SampleRate; }
    float Volume() const { return _volume; } // how the game plays it: see SoundRecipe.h
    float Pause() const { return _pause; }
    const std::shared_ptr<SampleBuffer>& Samples() const { return _samples; }

    // For clips of one channel. At the clip's end, writing goes on at its beginning.
    void Write(int frame, std::span<const float> samples);

private:
    std::shared_ptr<SampleBuffer> _samples;
    float _volume = 1, _pause = 0;
};

// A piece of music, from data/Music/*.music.json (MusicRecipe.h).
class Music : public SoundClip {
public:
    static const AssetKind Kind;
    using SoundClip::SoundClip;
};

// Music can be named wherever a sound can.
template<> struct ValueTraits<SoundClip*> {
    static bool Read(SoundClip*& value, const Json& json, ReadContext& context);
    static void Write(SoundClip* const& value, JsonWriter& writer) {
        writer.Text(value ? value->Path() : "");
    }
    static void Preload(const Json& json);
};
