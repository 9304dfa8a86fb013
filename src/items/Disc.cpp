#include "items/Disc.h"
#include "core/RigidbodySync.h"
#include "core/VantelUtils.h"
#include "creatures/Creature.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "items/ItemManager.h"
#include "player/Player.h"

FIELDS(Disc, _aimUpForce, _minMagnitude, _upForce, _damage, _minDamageMagnitude)

void Disc::OnStep() {
    Item::OnStep();
    _hitThisUpdate = false;
    if (!RigidbodySync()->IsSimulatedLocal()) return;
    if (Holder()) return HoldLevel();
    Vec3 velocity = Rig()->Velocity();
    float speed = Flat(velocity).Length();
    if (speed > _minMagnitude) Rig()->SetVelocity(velocity + Vec3::Up * (_upForce * speed));
}

void Disc::HoldLevel() {
    Quat now = Rig()->Rotation(), level = Quat::FromTo(now.Up(), Vec3::Up) * now;
    Vec3 turn = VantelUtils::GetAngularVelocityToTarget(now, level) * _aimUpForce;
    Rig()->SetAngularVelocity({turn.x, Rig()->AngularVelocity().y, turn.z});
}

void Disc::OnCollision(const Contact& contact) {
    Item::OnCollision(contact);
    Item* hit = ItemManager::Get(contact);
    if (_hitThisUpdate || !hit || !hit->Get<Creature>() || !LastHolder()) return;
    if (contact.velocity.Length() < _minDamageMagnitude) return;
    _hitThisUpdate = true;
    hit->LocalHit({.Point = contact.point,
                   .Direction = contact.point - object.Position(),
                   .Part = &contact.otherObject,
                   .Attacker = LastHolder(),
                   .Damage = _damage});
}
