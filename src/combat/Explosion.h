#pragma once
#include "engine/scene/Component.h"

class Body;
class ParticleSystem;

// The debris of a blast: pieces that fly apart and lie around until the particle effect beside them has ended. Every
// peer has its own pieces, and later blasts push them.
class Explosion : public Component {
    COMPONENT(Explosion, Component)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnFrame() override;

private:
    Vec3 _explosionPosition; // relative to the object
    Ref<ParticleSystem> _particles;
    std::vector<Ref<Body>> _bodies;
    bool _hasExploded = false, _isVanishing = false;
};
