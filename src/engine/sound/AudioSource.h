#pragma once
#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"

// Lets its object make sounds. Every change applies at once, also to one-shots that are still playing. All its sounds
// end when it is disabled.
class AudioSource : public Component {
    COMPONENT(AudioSource, Component)
public:
    SoundClip* Clip() const { return _clip; }
    void SetClip(SoundClip* clip) { _clip = clip; } // used from the next Play on
    void Play();                                    // from the start, or from the time that SetTime has set
    void Stop();                                    // ends one-shots too
    bool IsPlaying() const;                         // false if only one-shots are playing
    // Plays a clip in addition to everything that the source already plays.
    void PlayOneShot(SoundClip* clip, float volume = 1);

    // Seconds in the clip.
    float Time() const;
    void SetTime(float seconds);
    // The clip's loudness at this moment, in decibels, whatever the distance; -80 for silence.
    float Loudness() const;

    float Volume() const { return _volume; }
    void SetVolume(float volume) { _volume = volume; }
    float Pitch() const { return _pitch; }
    void SetPitch(float pitch) { _pitch = pitch; }
    void SetLooping(bool loop) { _loop = loop; }
    // At 0 the source sounds the same everywhere, at 1 its sound comes from the object.
    float SpatialBlend() const { return _spatialBlend; }
    void SetSpatialBlend(float blend) { _spatialBlend = blend; }
    // The sound has its full volume up to `min` metres, and is silent from `max` metres on.
    void SetDistances(float min, float max) { _minDistance = min, _maxDistance = max; }
    // 0 to 255. When there are too many sounds, those with the lowest numbers are heard.
    void SetPriority(int priority) { _priority = static_cast<uint8_t>(priority); }
    void SetGroup(SoundGroup group) { _group = group; }

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    friend struct MixerState;

    SoundClip* _clip = nullptr;
    float _volume = 1, _pitch = 1;
    float _spatialBlend = 0, _minDistance = 1, _maxDistance = 50;
    bool _loop = false, _playOnEnable = false;
    uint8_t _priority = 128;
    SoundGroup _group;

    float _startTime = 0;
    uint32_t _voice = 0; // the voice that plays the clip
};
