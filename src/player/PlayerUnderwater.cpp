#include "player/PlayerUnderwater.h"
#include "GameFramework/UI/TweenVolume.h"
#include "audio/AudioManager.h"
#include "engine/sound/AudioSource.h"

FIELDS(PlayerUnderwater, _loopSound, _introSoundName, _outroSoundName, _introSoundVolume, _outroSoundVolume,
       _loopSoundVolume, _loopStartDelay, _loopStopDelay, _loopFadeInTime, _loopFadeOutTime)

void PlayerUnderwater::SetSoundsPlaying(bool shouldPlay) {
    if (std::exchange(_shouldPlaySounds, shouldPlay) == shouldPlay) return;
    AudioManager::PlayGlobalClip(shouldPlay ? _introSoundName : _outroSoundName, false,
                                 shouldPlay ? _introSoundVolume : _outroSoundVolume);
    using namespace GameFramework;
    UITweener::Begin<TweenVolume>(_loopSound->object, shouldPlay ? _loopFadeInTime : _loopFadeOutTime,
                                  shouldPlay ? _loopSoundVolume : 0,
                                  shouldPlay ? _loopStartDelay : _loopStopDelay)
        ->method = TweenMethod::EaseInOut;
}
