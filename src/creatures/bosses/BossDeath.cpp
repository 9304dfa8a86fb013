#include "creatures/bosses/BossDeath.h"
#include "core/RigidbodySync.h"
#include "creatures/bosses/BossManager.h"
#include "engine/net/Network.h"
#include "engine/physics/Body.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"

FIELDS(BossDeath, _spawnOnDeath, _meat, _tumble, _isFinalBoss, _achievement)

void BossDeath::OnCreate() {
    _creature = Get<Creature>();
    _creature->OnBossDeath.Add(this, [this] { OnDeath(_achievement); });
}

void BossDeath::OnStep() {
    if (!IsServer() || IsStopping() || _creature->IsAlive()) return;
    _creature->RigidbodySync()->StartSimulateLocal();
    _tumble.Whirl(*_creature->Rig());
    _tumbled += Time::StepLength();
    if (_tumbled < _tumble.Seconds) return;
    BossManager::SpawnBossTrophy(_spawnOnDeath, _meat, _creature->Rig()->WorldCenterOfMass());
    Network::Despawn(&object);
}

void BossDeath::OnClientStop() {
    if (_creature->IsDead()) BossManager::BossExplosion(_creature->Rig()->WorldCenterOfMass(), _isFinalBoss);
}
