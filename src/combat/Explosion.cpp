#include "combat/Explosion.h"
#include "GameFramework/UI/Appear.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/physics/Body.h"
#include "engine/scene/Tween.h"

FIELDS(Explosion, _explosionPosition)

static constexpr float Impulse = 10, Radius = 0.5f; // newton seconds, metres
static constexpr float VanishSeconds = 0.3f;

void Explosion::OnCreate() {
    _particles = Get<ParticleSystem>();
    for (Body* body : object.AllInChildren<Body>()) _bodies.emplace_back(body);
}

void Explosion::OnStep() {
    if (std::exchange(_hasExploded, true)) return;
    Vec3 center = object.ToWorld(_explosionPosition);
    for (const Ref<Body>& body : _bodies)
        body->AddExplosionForce(Impulse, center, Radius, 0, ForceMode::Impulse);
}

void Explosion::OnFrame() {
    if (_particles->IsPlaying() || std::exchange(_isVanishing, true)) return;
    for (const Ref<Body>& body : _bodies) Appear::Shrink(&body->object, VanishSeconds);
    Tween::Delay(&object, VanishSeconds, [this] { Destroy(&object); });
}
