#include "engine/sound/SoundClip.h"
#include "engine/core/Log.h"
#include "engine/data/Cache.h"
#include "engine/sound/Effects.h"
#include "engine/sound/MusicRecipe.h"
#include <condition_variable>
#include <cstring>
#include <deque>
#include <mutex>
#include <thread>

static constexpr uint64_t SynthVersion = 1; // raised when the same recipe sounds different from now on

// ---- Samples, made in the background

class SoundMaker {
public:
    static SoundMaker& Get() {
        static SoundMaker maker;
        return maker;
    }
    ~SoundMaker() {
        {
            std::lock_guard lock(_mutex);
            _ends = true;
        }
        _wake.notify_all();
    }

    void Add(SoundClip& clip, bool now) {
        std::lock_guard lock(_mutex);
        if (!clip._make) return; // under way or done
        std::erase(_clips, &clip);
        now ? _clips.push_front(&clip) : _clips.push_back(&clip);
        _wake.notify_one();
    }

private:
    void Work() {
        std::unique_lock lock(_mutex);
        for (;;) {
            _wake.wait(lock, [this] { return _ends || !_clips.empty(); });
            if (_ends) return;
            SoundClip* clip = _clips.front();
            _clips.pop_front();
            SoundClip::Make make = std::move(clip->_make);
            clip->_make = nullptr;
            lock.unlock();
            clip->Fill(make);
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<SoundClip*> _clips; // those wanted now in front
    bool _ends = false;
    // Two, so that a click needn't wait until a piece of music is ready.
    std::jthread _threads[2] = {std::jthread([this] { Work(); }), std::jthread([this] { Work(); })};
};

static std::string ToBytes(const Track& track) {
    std::string bytes;
    bytes.reserve(track.Frames() * (track.right.empty() ? 1 : 2) * sizeof(int16_t));
    auto append = [&](float value) {
        int16_t sample = ToSample(value);
        bytes.append(reinterpret_cast<const char*>(&sample), sizeof sample);
    };
    for (size_t i = 0; i < track.Frames(); i++) {
        append(track.left[i]);
        if (!track.right.empty()) append(track.right[i]);
    }
    return bytes;
}

void SoundClip::Fill(const Make& make) {
    std::string bytes;
    if (!ReadCache("sound", _hash, bytes)) {
        bytes = ToBytes(make());
        WriteCache("sound", _hash, bytes);
    }
    _samples->Fill(bytes);
}

// ---- Clips

SoundClip::SoundClip(int frames) : _samples(std::make_shared<SampleBuffer>(1, frames)) { _samples->Fill({}); }

SoundClip::SoundClip(int channels, int frames, uint64_t hash, Make make)
    : _samples(std::make_shared<SampleBuffer>(channels, frames)), _make(std::move(make)), _hash(hash) {}

void SoundClip::Prepare(bool now) {
    if (!_samples->IsReady()) SoundMaker::Get().Add(*this, now);
}

void SoundClip::Write(int frame, std::span<const float> samples) {
    for (float sample : samples) {
        frame %= _samples->frames;
        _samples->Set(frame++, 0, sample);
    }
}

template<class Recipe> static std::shared_ptr<Recipe> ReadRecipe(const AssetFile& file) {
    Json json;
    if (std::string problem = Json::Parse(file.text, json); !problem.empty()) {
        LogError("{}: {}", file.name, problem);
        return nullptr;
    }
    ReadContext context(file.name);
    auto recipe = std::make_shared<Recipe>();
    return recipe->Read(json, context) ? recipe : nullptr;
}

const AssetKind SoundClip::Kind{".sound.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                    auto recipe = ReadRecipe<SoundRecipe>(file);
                                    if (!recipe) return nullptr;
                                    uint64_t hash = HashBytes(WriteJson(*recipe), SynthVersion);
                                    return std::make_unique<SoundClip>(recipe->stereo ? 2 : 1,
                                                                       recipe->Frames(), hash,
                                                                       [recipe] { return recipe->Play(); });
                                }};

const AssetKind Music::Kind{".music.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                auto recipe = ReadRecipe<MusicRecipe>(file);
                                if (!recipe) return nullptr;
                                uint64_t hash = HashBytes(WriteJson(*recipe), SynthVersion);
                                return std::make_unique<Music>(2, recipe->Frames(), hash,
                                                               [recipe] { return recipe->Play(); });
                            }};

static SoundClip* Find(const std::string& path) {
    SoundClip* clip = Assets::Load<SoundClip>(path);
    return clip ? clip : Assets::Load<Music>(path);
}

bool ValueTraits<SoundClip*>::Read(SoundClip*& value, const Json& json, ReadContext& context) {
    SoundClip* clip = json.Text().empty() ? nullptr : Find(json.Text());
    if (!clip && !json.Text().empty())
        return context.Report(json, Format("there is no sound or music {}", json.Text()));
    value = clip;
    return true;
}

void ValueTraits<SoundClip*>::Preload(const Json& json) { Find(json.Text()); }
