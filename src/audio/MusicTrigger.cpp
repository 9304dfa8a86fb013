#include "audio/MusicTrigger.h"
#include "audio/MusicManager.h"
#include "core/PlayerManager.h"
#include "engine/physics/Collider.h"
#include "player/Player.h"

FIELDS(MusicTrigger, _musicToPlay)

static constexpr float IntroDelay = 5;

static bool IsLocalPlayer(const Collider& other) {
    if (other.object.Tag() != "Player") return false;
    Player* player = PlayerManager::GetPlayerFromBodyPart(&other.object);
    return player && player == *Player::LocalPlayer;
}

void MusicTrigger::OnTriggerEnter(Collider& other) {
    if (_isPlaying || !IsLocalPlayer(other)) return;
    _isPlaying = true;
    MusicManager::PlayMusic(_musicToPlay, {}, IntroDelay);
}

void MusicTrigger::OnTriggerExit(Collider& other) {
    if (!_isPlaying || !IsLocalPlayer(other)) return;
    _isPlaying = false;
    MusicManager::StopMusic(_musicToPlay);
}

void MusicTrigger::OnDestroy() { MusicManager::StopMusic(_musicToPlay); }
