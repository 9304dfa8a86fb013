#include "player/PlayerUnderwater.h"
#include "audio/AudioManager.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/sound/AudioSource.h"

FIELDS(PlayerUnderwater, _loopSound, _introSoundName, _outroSoundName, _introSoundVolume, _outroSoundVolume,
       _loopSoundVolume, _loopStartDelay, _loopStopDelay, _loopFadeInTime, _loopFadeOutTime)

static constexpr float LeastDelay = 0.1f; // between two dives that are heard

void PlayerUnderwater::SetSoundsPlaying(bool shouldPlay) {
    if (std::exchange(_shouldPlaySounds, shouldPlay) == shouldPlay) return;
    StopRoutines();
    AudioManager::PlayGlobalClip(shouldPlay ? _introSoundName : _outroSoundName, false,
                                 shouldPlay ? _introSoundVolume : _outroSoundVolume, LeastDelay);
    Fade(shouldPlay);
}

Routine PlayerUnderwater::Fade(bool in) {
    co_await Seconds{in ? _loopStartDelay : _loopStopDelay};
    if (in && !_loopSound->IsPlaying()) {
        _loopSound->SetVolume(0);
        _loopSound->Play();
    }
    float from = _loopSound->Volume(), to = in ? _loopSoundVolume : 0;
    float duration = std::max(in ? _loopFadeInTime : _loopFadeOutTime, Time::Delta());
    for (float time = 0; time < duration;) {
        co_await NextFrame();
        time += Time::Delta();
        _loopSound->SetVolume(Lerp(from, to, SmoothStep(time / duration)));
    }
    if (!in) _loopSound->Stop();
}
