#pragma once
#include "engine/scene/Component.h"

class Body;
class ParticleSystem;

// What a blast leaves of something: pieces that fly apart and lie about until the particles beside them are over. Every
// peer has its own, and further blasts push them.
class Explosion : public Component {
    COMPONENT(Explosion, Component)
protected:
    void OnCreate() override;
    void OnStep() override;
    void OnFrame() override;

private:
    Vec3 _explosionPosition; // against the object
    Ref<ParticleSystem> _particles;
    std::vector<Ref<Body>> _bodies;
    bool _hasExploded = false, _isVanishing = false;
};
