#include "audio/MusicManager.h"
#include "GameFramework/Setter.h"
#include "audio/AudioManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Tween.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundClip.h"

FIELDS(MusicManager, _musicSourceLooping, _musicSourceOneShot, _tweenOutTime, _tweenInTime)

static constexpr std::string_view MenuMusic = "MainMenu"; // fades out in twice the time

void MusicManager::OnCreate() { Setter::SetSingleInstance(_instance, this); }

void MusicManager::OnStart() {
    if (!_isPlaying) return;
    _musicSourceLooping->SetClip(_targetMusicClip);
    _musicSourceLooping->SetTime(_time);
    _musicSourceLooping->SetVolume(_volume);
    PlayMusic();
}

// This object's sources are disabled after this component, so they are still playing here.
void MusicManager::OnDisable() {
    _time = _musicSourceLooping->Time();
    _volume = _musicSourceLooping->Volume();
}

void MusicManager::PlayMusic(std::string_view clip, std::string_view intro, float introDelay, bool loop) {
    if (!_instance) return LogInfo("No MusicManager in scene");
    if (clip.empty()) return;
    AudioSource& source = *_instance->_musicSourceLooping;
    _replayingSong = source.Clip() && source.Clip()->Name() == clip;
    if (_replayingSong && _isPlaying) return;
    _targetMusicClip = AudioManager::GetClip(clip);
    _introClip = AudioManager::GetClip(intro);
    _introDelay = introDelay;
    source.SetLooping(loop);
    if (_isPlaying)
        FadeOutMusic(false);
    else
        FadeInMusic();
}

std::string_view MusicManager::Piece() {
    return _targetMusicClip ? (*_targetMusicClip)->Name() : std::string_view();
}

void MusicManager::StopMusic(std::string_view clip, std::string_view outro) {
    if (!_targetMusicClip || Piece() != clip) return;
    _targetMusicClip = nullptr;
    if (!_isPlaying) return; // the piece before it still fades out; now none follows
    _outroClip = AudioManager::GetClip(outro);
    FadeOutMusic(clip == MenuMusic);
}

void MusicManager::FadeOutMusic(bool doubleFadeTime) {
    _isPlaying = false;
    if (!_instance) return;
    if (SoundClip* outro = std::exchange(*_outroClip, nullptr))
        _instance->_musicSourceOneShot->PlayOneShot(outro);
    _instance->TweenVolume(0, _instance->_tweenOutTime * (doubleFadeTime ? 2 : 1), [] { FadeInMusic(); });
}

void MusicManager::FadeInMusic() {
    if (!_instance) return;
    if (!_targetMusicClip) return OnSilence();
    _isPlaying = true;
    AudioSource& source = *_instance->_musicSourceLooping;
    source.SetClip(_targetMusicClip);
    if (!_introClip) return _instance->PlayMusic();
    _instance->_musicSourceOneShot->PlayOneShot(_introClip);
    // Ends the old piece if it is still fading out.
    _instance->TweenVolume(0, _instance->_tweenOutTime, nullptr);
    Tween::Delay(&source.object, _introDelay, [] { _instance->PlayMusic(); });
}

void MusicManager::PlayMusic() {
    if (!_replayingSong || !_musicSourceLooping->IsPlaying()) _musicSourceLooping->Play();
    TweenVolume(1, _tweenInTime, nullptr);
}

void MusicManager::TweenVolume(float to, float seconds, void (*then)()) {
    AudioSource& source = *_musicSourceLooping;
    Tween::Cancel(&source.object);
    Tween tween = Tween::Value(&source.object, source.Volume(), to, seconds,
                               [&source](float volume) { source.SetVolume(volume); });
    tween.Ease(Ease::OutQuad);
    if (then) tween.OnDone(then);
}
