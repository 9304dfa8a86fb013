#include "world/MusicTrigger.h"
#include "audio/MusicManager.h"
#include "core/PlayerManager.h"
#include "creatures/bosses/BossManager.h"
#include "engine/physics/Collider.h"

FIELDS(MusicTrigger, _musicToPlay)

void MusicTrigger::OnTriggerEnter(Collider& other) {
    if (BossManager::Boss || _isPlaying || !PlayerManager::IsLocalPlayer(other.object)) return;
    _isPlaying = true;
    MusicManager::PlayMusic(_musicToPlay);
}

void MusicTrigger::OnTriggerExit(Collider& other) {
    if (!_isPlaying || !PlayerManager::IsLocalPlayer(other.object)) return;
    _isPlaying = false;
    MusicManager::StopMusic(_musicToPlay);
}

void MusicTrigger::OnDestroy() { MusicManager::StopMusic(_musicToPlay); }
