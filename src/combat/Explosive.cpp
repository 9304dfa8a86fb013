#include "combat/Explosive.h"
#include "audio/AudioManager.h"
#include "combat/ExplosionManager.h"
#include "core/GameInfo.h"
#include "core/Server.h"
#include "engine/core/Format.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"
#include "hud/PlayerUI.h"
#include "items/HeldUses.h"
#include "player/Player.h"

FIELDS(Explosive, _activatable, _activatedExplosionDelay, _forcedExplosionDelay, _fuse, _fuseEnd,
       _activateSoundName, _activateSoundVol, _explosionInfo)

void Explosive::OnCreate() {
    Item::OnCreate();
    if (_fuse) _fuseOrigPos = _fuse->object.LocalPosition();
}

// ---- In the hands

HeldUses Explosive::Uses() const {
    if (!_activatable || _isActivated) return {};
    return {.hint = "HeldExplosiveHint", .whileHeld = "Ignite"};
}

void Explosive::PrimaryInput(const InputContext&) {
    if (_activatable && !_isActivated) Activate(false, false, nullptr);
}

void Explosive::InspectInput(const InputContext&) {
    PlayerUI::ShowInspectInfo(
        this, Format("<b>{}</b> {}", _explosionInfo.Damage, LocalizationManager::DamageLocalized()));
}

// ---- What sets it off

void Explosive::LocalHit(Object* hitTransform, Vec3 point, Vec3 dir, Player* player, int damage,
                         bool rangedHit, Vec3 force, bool fromNpc) {
    Item::LocalHit(hitTransform, point, dir, player, damage, rangedHit, force, fromNpc);
    if (rangedHit && player && player->IsOwner()) ForceExplode(player, true);
}

void Explosive::ForceExplode(Player* playerWhoForced, bool instant) {
    bool isAlmostOver = _isActivated && _timeUntilExplosion < _forcedExplosionDelay;
    if (!IsStopping() && !isAlmostOver) Activate(true, instant, playerWhoForced);
}

void Explosive::Activate(bool forced, bool instant, Player* playerWhoForced) {
    if (IsServer())
        ObserverActivate(Network::Tick(), forced, instant, playerWhoForced);
    else
        Server::Instance->ActivateExplosive(this, Network::Tick(), forced, instant, playerWhoForced);
}

// A fuse that a player lit burns for its whole time on each peer. What is forced may only be sooner.
void Explosive::ReceiveActivate(uint32_t tick, bool forced, bool instant,
                                const Ref<Player>& playerWhoForced) {
    if (_isActivated && (!forced || _timeUntilExplosion <= _forcedExplosionDelay)) return;
    if (!std::exchange(_isActivated, true)) {
        AudioManager::PlayClipAt(_activateSoundName, object.Position(), true, AudioDistance::VeryShort,
                                 _activateSoundVol, 0.1f);
        if (_fuse) _fuse->object.SetActive(true);
    }
    _timeUntilExplosion = _activatedExplosionDelay;
    if (!forced) return;
    _playerWhoForcedExplosion = playerWhoForced;
    auto secondsAgo = static_cast<float>(std::clamp(Network::SecondsSince(tick), 0.0, 1.0));
    _timeUntilExplosion = instant ? 0 : _forcedExplosionDelay - secondsAgo;
}

// ---- The fuse

void Explosive::OnFrame() {
    if (!_isActivated) return;
    _timeUntilExplosion -= Time::Delta();
    if (_fuse)
        _fuse->object.SetLocalPosition(
            Lerp(_fuseEnd, _fuseOrigPos, _timeUntilExplosion / std::max(_activatedExplosionDelay, 0.01f)));
}

void Explosive::OnStep() {
    Item::OnStep();
    if (!IsServer() || !_isActivated || _timeUntilExplosion > 0 || IsStopping()) return;
    if (std::exchange(_hasExploded, true)) return;
    ExplosionManager::ServerExplode(*this, _explosionInfo,
                                    _playerWhoForcedExplosion ? _playerWhoForcedExplosion : LastHolder());
}
