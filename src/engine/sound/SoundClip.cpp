/*
 * Turns sound and music files into clips and finds the clip that a value in a file names. LoadClip
 * reads the recipe at once but leaves playing it to SoundMaker, so mistakes and the length are
 * known before the samples exist.
 */
#include "engine/sound/SoundClip.h"
#include "engine/core/Format.h"
#include "engine/data/Cache.h"
#include "engine/sound/MusicRecipe.h"
#include "engine/sound/SoundMaker.h"

// Filling with nothing makes the clip silent and ready at once, so that Write can store samples
// right away.
SoundClip::SoundClip(int frames) : _samples(std::make_shared<SampleBuffer>(1, frames)) { _samples->Fill({}); }

void SoundClip::Write(int frame, std::span<const float> samples) {
    for (float sample : samples) {
        frame %= _samples->frames;
        _samples->Set(frame++, 0, sample);
    }
}

template<class Clip, class Recipe> static std::unique_ptr<Asset> LoadClip(const AssetFile& file) {
    Json json;
    if (!file.Parse(json)) return nullptr;
    ReadContext context(file.name);
    auto recipe = std::make_shared<Recipe>();
    if (!recipe->Read(json, context)) return nullptr;
    // The function shares ownership of the recipe, which so outlives this call until the samples
    // are made.
    return std::make_unique<Clip>(SoundMaker::Later(recipe->Channels(), recipe->Frames(), recipe->Gain(),
                                                    HashBytes(WriteJson(*recipe)),
                                                    [recipe] { return recipe->Play(); }),
                                  recipe->volume, recipe->pause);
}

const AssetKind SoundClip::Kind{".sound.json", &LoadClip<SoundClip, SoundRecipe>};
const AssetKind Music::Kind{".music.json", &LoadClip<Music, MusicRecipe>};

// Sounds come first, so music is only tried if no sound loads from the path.
static SoundClip* Find(const std::string& path) {
    SoundClip* clip = Assets::Load<SoundClip>(path);
    return clip ? clip : Assets::Load<Music>(path);
}

bool ValueTraits<SoundClip*>::Read(SoundClip*& value, const Json& json, ReadContext& context) {
    static SoundClip silence(SampleRate); // in place of a missing sound
    SoundClip* clip = json.Text().empty() ? nullptr : Find(json.Text());
    // A missing sound is reported, but reading succeeds with a second of silence. An empty name
    // gives null without a report.
    if (!clip && !json.Text().empty()) {
        context.Report(json, Format("there is no sound or music {}", json.Text()));
        clip = &silence;
    }
    value = clip;
    return true;
}

void ValueTraits<SoundClip*>::Preload(const Json& json) { Find(json.Text()); }
