#include "engine/sound/Mixer.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Time.h"
#include "engine/sound/MixerState.h"
#include "engine/sound/SoundMaker.h"

static constexpr float Silence = -80; // decibels
static constexpr float FirstRetry = 1, LongestRetry = 60;
static constexpr float WidthAtSource = 1; // metres; one hears a source that is so near in both ears
static constexpr float ClearAir = 40;     // metres; at 100 most of a sound above 3000 Hz is lost

static Static<MixerState> state;
MixerState& MixerState::Get() { return *state; }

static FramePart sound(FramePhase::Sound, [] { state->Update(Time::RealDelta()); });

// ---- Voices. The last byte of a voice's number is its place in the list.

static int PlaceOf(uint32_t voice) { return static_cast<int>(voice % VoiceMix::MaxVoices); }

// The place of a free voice, or of the least important sound, which nobody hears among so many.
int MixerState::FindPlace(int priority) const {
    auto worth = [&](int i) {
        const VoiceOrder& order = _orders[i];
        return order.id ? std::pair(-order.priority, order.gains.Loudest()) : std::pair(-1000, 0.0f);
    };
    int least = 0;
    for (int i = 1; i < VoiceMix::MaxVoices; i++)
        if (worth(i) < worth(least)) least = i;
    return _orders[least].id && _orders[least].priority < priority ? -1 : least;
}

uint32_t MixerState::Start(AudioSource& source, SoundClip& clip, float volume, bool loop, float time) {
    int place = FindPlace(source._priority);
    if (place < 0) return 0;
    Release(place);
    volume *= clip.Samples()->gain;
    _playing[place] = {clip.Samples(), &source, volume};
    VoiceOrder& order = _orders[place];
    order.id = ++_started * VoiceMix::MaxVoices + place;
    order.sound = clip.Samples().get();
    order.priority = source._priority;
    order.gains = GainsOf(source) * volume;
    order.dullness = DullnessOf(source);
    order.loop = loop;
    order.frame =
        static_cast<int>(Clamp01(time / clip.Length()) * static_cast<float>(order.sound->frames - 1));
    return order.id;
}

void MixerState::Release(int place) {
    if (_playing[place].samples) _retired.push_back({std::move(_playing[place].samples), _order + 1});
    _playing[place] = {};
    _orders[place] = {};
}

void MixerState::Stop(uint32_t voice) {
    if (IsPlaying(voice)) Release(PlaceOf(voice));
}

void MixerState::StopAll(const AudioSource& source) {
    for (int i = 0; i < VoiceMix::MaxVoices; i++)
        if (_playing[i].samples && _playing[i].source.Get() == &source) Stop(_orders[i].id);
}

bool MixerState::IsPlaying(uint32_t voice) const {
    int place = PlaceOf(voice);
    return voice && _orders[place].id == voice && !_mix.HasEnded(place, voice);
}

int MixerState::FrameOf(uint32_t voice) const {
    int frame = _mix.FrameOf(PlaceOf(voice), voice);
    return frame < 0 ? _orders[PlaceOf(voice)].frame : frame;
}

const SampleBuffer& MixerState::SamplesOf(uint32_t voice) const { return *_orders[PlaceOf(voice)].sound; }

float MixerState::Heard(int group) const {
    float loudest = 0;
    for (int i = 0; i < VoiceMix::MaxVoices; i++)
        if (const Ref<AudioSource>& source = _playing[i].source; source && source->_group.index == group)
            loudest = std::max(loudest, _orders[i].gains.Loudest());
    return loudest;
}

// ---- Each frame

void MixerState::Update(float seconds) {
    UpdateVoices();
    if (_isOpen || recorder.IsRecording())
        for (const Playing& voice : _playing)
            if (voice.samples) SoundMaker::Hurry(*voice.samples);
    _order = _mix.Order(_orders);
    if (wantsDevice) KeepDeviceOpen(seconds);
    if (!_isOpen) PlayUnheard(seconds);
    recorder.Save();
}

void MixerState::UpdateVoices() {
    std::erase_if(_retired, [this](const Retired& retired) { return _mix.HasFollowed(retired.order); });
    for (int i = 0; i < VoiceMix::MaxVoices; i++) {
        VoiceOrder& order = _orders[i];
        if (!order.id) continue;
        AudioSource* source = _playing[i].source;
        if (!source || _mix.HasEnded(i, order.id)) {
            Release(i);
            continue;
        }
        order.gains = GainsOf(*source) * _playing[i].volume;
        order.dullness = DullnessOf(*source);
        order.pitch = source->_pitch;
        order.priority = source->_priority;
        if (order.id == source->_voice) order.loop = source->_loop;
    }
}

VoiceGains MixerState::GainsOf(const AudioSource& source) const {
    float gain = source._volume;
    for (int group = source._group.index; group >= 0; group = SoundGroup::Parent(group))
        gain *= levels[group] <= Silence ? 0 : FromDecibels(levels[group]);
    if (gain <= 0) return {};
    AudioListener* listener = listeners.empty() ? nullptr : listeners.back().Get();
    if (source._spatialBlend <= 0 || !listener) return {gain, 0, 0};

    Vec3 way = source.object.Position() - listener->object.Position();
    float distance = way.Length(), nearness = InverseLerp(source._maxDistance, source._minDistance, distance);
    // The 0.9 lets the other ear hear a little of a source that is fully on one side.
    float side = 0.9f * Dot(way, listener->object.Right()) / std::max(distance, WidthAtSource);
    float blend = Clamp01(source._spatialBlend), placed = gain * blend * nearness * nearness;
    return {gain * (1 - blend), placed * std::sqrt(1 - side), placed * std::sqrt(1 + side)};
}

// Air swallows high tones on a long way.
float MixerState::DullnessOf(const AudioSource& source) const {
    float dull = 0;
    for (int group = source._group.index; group >= 0; group = SoundGroup::Parent(group))
        dull = std::max(dull, dullness[group]);
    AudioListener* listener = listeners.empty() ? nullptr : listeners.back().Get();
    if (source._spatialBlend <= 0 || !listener) return dull;
    float distance = (source.object.Position() - listener->object.Position()).Length();
    float lost = std::exp(-ClearAir / std::max(distance, 1.0f));
    return std::max(dull, Clamp01(source._spatialBlend) * lost);
}

// ---- The sound card

void MixerState::KeepDeviceOpen(float seconds) {
    if (_device.IsOpen()) return;
    if (_isOpen) {
        LogWarning("The sound device \"{}\" is gone; the game goes on without sound until there is one",
                   _device.Name());
        _device.Close();
        _isOpen = false;
        _retryIn = _retryDelay = FirstRetry;
    }
    if ((_retryIn -= seconds) > 0) return;
    std::string problem = _device.Open();
    _isOpen = problem.empty();
    if (_isOpen) {
        LogInfo("Sound plays on \"{}\"", _device.Name());
        SoundMaker::WorkAhead();
    }
    if (!_isOpen && _retryDelay == 0)
        LogWarning("There is no sound device ({}); the game goes on without sound until there is one",
                   problem);
    _retryIn = _retryDelay = std::clamp(_retryDelay * 2, FirstRetry, LongestRetry);
}

void MixerState::PlayUnheard(float seconds) {
    _unheard += double{seconds} * SampleRate;
    auto frames = static_cast<int>(_unheard);
    _unheard -= frames;
    if (!recorder.IsRecording()) return _mix.Skip(frames);
    for (const Playing& voice : _playing)
        if (voice.samples)
            voice.samples->WaitUntilReady(); // so that a recording is the same on every machine
    static constexpr int Chunk = 1024;
    float stereo[Chunk * 2];
    for (int count; frames > 0; frames -= count) {
        count = std::min(frames, Chunk);
        _mix.Render(stereo, count);
        recorder.Take(stereo, count);
    }
}

// ---- For the game

void Mixer::OpenDevice() { state->wantsDevice = true; }

int Mixer::Gaps() { return state->Gaps(); }

static int FindGroup(std::string_view name) {
    int group = SoundGroup::Find(name);
    if (group < 0) LogWarning("There is no sound group \"{}\"", name);
    return group;
}

float Mixer::Level(std::string_view group) {
    int index = FindGroup(group);
    return index < 0 ? 0 : state->levels[index];
}

void Mixer::SetLevel(std::string_view group, float decibels) {
    if (int index = FindGroup(group); index >= 0) state->levels[index] = decibels;
}

float Mixer::Heard(std::string_view group) {
    int index = FindGroup(group);
    return index < 0 ? 0 : state->Heard(index);
}

void Mixer::SetDullness(std::string_view group, float to) {
    if (int index = FindGroup(group); index >= 0) state->dullness[index] = to;
}

bool Mixer::Record(const std::string& path, float seconds) {
    if (state->recorder.Begin(path, seconds)) return true;
    LogError("{}: the recording can't be written there", path);
    return false;
}

bool Mixer::IsRecording() { return state->recorder.IsRecording(); }
