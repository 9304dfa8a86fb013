#include "world/MusicTrigger.h"
#include "audio/MusicManager.h"
#include "core/PlayerManager.h"
#include "creatures/bosses/BossManager.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Tween.h"

FIELDS(MusicTrigger, _musicToPlay)

static constexpr float SilenceAfterMusic = 15; // seconds, in which the last piece's outro fades

void MusicTrigger::OnCreate() {
    MusicManager::OnSilence->Add(
        this, [this] { Tween::Delay(&object, SilenceAfterMusic, [this] { BeginAgain(); }); });
}

void MusicTrigger::OnTriggerEnter(Collider& other) {
    if (_isInside || !PlayerManager::IsLocalPlayer(other.object)) return;
    _isInside = true;
    if (!BossManager::Boss) Begin();
}

void MusicTrigger::OnTriggerExit(Collider& other) {
    if (!_isInside || !PlayerManager::IsLocalPlayer(other.object)) return;
    _isInside = false;
    MusicManager::StopMusic(_musicToPlay);
}

void MusicTrigger::BeginAgain() {
    if (_isInside && !MusicManager::IsPlaying()) Begin();
}

void MusicTrigger::Begin() {
    _latest = this;
    MusicManager::PlayMusic(_musicToPlay);
}

bool MusicTrigger::IsHeard() { return _latest && MusicManager::Piece() == _latest->_musicToPlay; }

void MusicTrigger::OnDestroy() { MusicManager::StopMusic(_musicToPlay); }
