#include "audio/AudioManager.h"
#include "core/RigidbodySync.h"
#include "economy/casino/SlotMachine.h"
#include "effects/ParticleManager.h"
#include "effects/VFXManager.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Tween.h"
#include "items/Item.h"
#include "player/Player.h"
#include "player/PlayerEating.h"
#include "quests/NPC.h"
#include "quests/NPCBody.h"
#include "quests/NPCManager.h"

static constexpr float VolcanoDepth = 5;

// How long the effect takes before the item is gone, in seconds.
static float TimeToGo(DestroyReason reason) {
    switch (reason) {
    case DestroyReason::Default:
    case DestroyReason::Immediate:
        return 0;
    case DestroyReason::Water:
        return 0.5f;
    case DestroyReason::Volcano:
        return 2;
    default:
        return 0.25f;
    }
}

void Item::DestroyItem(DestroyReason reason, uint8_t npcID) {
    if (!IsServer() || IsStopping() || (_isDestroying && reason != DestroyReason::Immediate)) return;
    ObserverDestroyItem(reason, npcID);
    ReceiveDestroyItem(reason, npcID);
    SetSyncedHolder(nullptr, true);
    _isInteractable = false;
    // The delay runs on the host alone, so the item is removed even if the effect fails on some peer.
    Tween::Delay(&object, TimeToGo(reason), [this] {
        if (IsServer()) Network::Despawn(&object); // if the session has ended, it removes the item itself
    });
}

void Item::PlayFarewell(DestroyReason reason) const {
    Vec3 place = object.Position();
    switch (reason) {
    case DestroyReason::Default:
        ParticleManager::Play("Smoke", place, Vec3::Up);
        return AudioManager::PlayClipAt("Poof", place, true, AudioDistance::VeryShort);
    case DestroyReason::Water:
        return PlaySplash();
    case DestroyReason::Eating:
        if (_holder) AudioManager::PlayPlayerClip("Swallow", _holder, true, AudioDistance::Short);
        return;
    case DestroyReason::KilledByBoss:
        VFXManager::Play("SmallBloodExplosion", place);
        return AudioManager::PlayRandomClipAt("TakeDamage_0", place);
    case DestroyReason::Volcano:
        ParticleManager::Play("LavaPoof", place);
        return AudioManager::PlayClipAt("BONUS_WhaleInLava_01", place, false, AudioDistance::Long);
    default:
        return;
    }
}

void Item::ReceiveDestroyItem(DestroyReason reason, uint8_t npcID) {
    if (std::exchange(_isDestroying, true)) return;
    PlayFarewell(reason);
    OnDestroyItem(*this, reason);
    if (_holder) Drop(false);
    _rigSync->Freeze(true, true);
    UpdateLayer();
    for (const Ref<Object>& part : _parts)
        if (auto* collider = part->Get<Collider>()) collider->SetEnabled(false);
    float seconds = TimeToGo(reason);
    if (seconds == 0) return;
    Tween::Scale(&object, {}, seconds).Ease(Ease::OutQuad);
    if (reason == DestroyReason::Volcano)
        Tween::Move(&object, object.Position() - Vec3::Up * VolcanoDepth, seconds).Ease(Ease::InQuad);
    if (reason == DestroyReason::SlotMachine && SlotMachine::SlotDestroyTarget)
        Tween::Move(&object, SlotMachine::SlotDestroyTarget->Position(), seconds).Ease(Ease::OutQuad);
    if (reason == DestroyReason::Eating && _playerWhoDropped) GoToMouth(seconds);
    if (const NPC* npc = NPCManager::IDToNpc(npcID))
        Tween::Move(&object, npc->Body()->MouthPosForItems(), seconds).Ease(Ease::OutQuad);
}

void Item::GoToMouth(float seconds) {
    Vec3 start = _playerWhoDropped->Eyes().Inverse() * object.Position();
    Tween::Value(&object, 0, 1, seconds, [this, start](float share) {
        if (_playerWhoDropped)
            object.SetPosition(_playerWhoDropped->Eyes() * Lerp(start, PlayerEating::MouthPos, share));
    }).Ease(Ease::OutQuad);
}
