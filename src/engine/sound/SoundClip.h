#pragma once
#include "engine/data/Asset.h"
#include "engine/sound/SampleBuffer.h"
#include <functional>
#include <span>

struct Track;

// A sound that sources can play. Files like data/Sounds/Water/Splash.sound.json tell how to make it (SoundRecipe.h); its
// samples are made in the background when they are first needed, and kept between starts.
class SoundClip : public Asset {
public:
    static const AssetKind Kind;

    // A silent clip of one channel to be written while it plays, such as somebody's voice.
    explicit SoundClip(int frames);

    // Seconds; known before the samples are.
    float Length() const { return static_cast<float>(_samples->frames) / SampleRate; }
    const std::shared_ptr<SampleBuffer>& Samples() const { return _samples; }

    // For clips of one channel. Goes on at the beginning where the clip ends.
    void Write(int frame, std::span<const float> samples);

    // Begins to make the samples, before all others if somebody wants to hear them now.
    void Prepare(bool now = false);

    // A clip whose samples are made later, on another thread. The hash is that of everything they depend on.
    using Make = std::function<Track()>;
    SoundClip(int channels, int frames, uint64_t hash, Make make);

private:
    friend class SoundMaker;
    void Fill(const Make& make);

    std::shared_ptr<SampleBuffer> _samples;
    Make _make; // none once it is under way
    uint64_t _hash = 0;
};

// A whole piece, from data/Music/*.music.json (MusicRecipe.h).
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
