#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class AudioSource;
class SoundClip;

// Plays one piece of music at a time. The old piece fades out before the new one fades in. The music continues when the
// scene changes.
//     MusicManager::PlayMusic("BossFight1", "BossFightIntro", 5);
//     MusicManager::StopMusic("BossFight1", "BossFightOutro");
class MusicManager : public Component {
    COMPONENT(MusicManager, Component)
public:
    // The names are those of the files in data/Music. The intro plays alone for `introDelay` seconds.
    static void PlayMusic(std::string_view clip, std::string_view intro = {}, float introDelay = 0,
                          bool loop = true);
    // Does nothing if another piece has been requested since.
    static void StopMusic(std::string_view clip, std::string_view outro = {});
    static bool IsPlaying() { return _isPlaying; }
    static std::string_view Piece(); // the name of the piece that was requested last; "" if it was stopped

    static inline Static<Event<>> OnSilence; // a piece has faded out, and no other one follows

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;

private:
    static void FadeOutMusic(bool doubleFadeTime);
    static void FadeInMusic();
    void PlayMusic();
    void TweenVolume(float to, float seconds, void (*then)());

    Ref<AudioSource> _musicSourceLooping, _musicSourceOneShot;
    float _tweenOutTime = 1, _tweenInTime = 3;

    static inline Static<Ref<MusicManager>> _instance;
    static inline Static<SoundClip*> _targetMusicClip{nullptr}; // the piece that was requested last
    static inline Static<SoundClip*> _introClip{nullptr}, _outroClip{nullptr};
    static inline Static<float> _introDelay{0.0f};
    static inline Static<bool> _isPlaying{false};
    // The requested piece is still running, silently or fading out, so it goes on from there.
    static inline Static<bool> _replayingSong{false};
    static inline Static<float> _time{0.0f}, _volume{0.0f}; // of the piece, when the last scene ended
};
