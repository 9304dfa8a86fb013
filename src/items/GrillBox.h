#pragma once
#include "engine/scene/Component.h"

class AudioSource;
class Item;
class ParticleSystem;

// A fire that cooks the items in its trigger. It burns once an islander has given the players something to light it
// with. Every peer shows the fire; only the host cooks.
class GrillBox : public Component {
    COMPONENT(GrillBox, Component)
public:
    bool IsUnlocked() const { return _isUnlocked; }
    void Unlock(); // lights the fire for good

protected:
    void OnStart() override;
    void OnStep() override;
    void OnTriggerStay(Collider& collider) override;

private:
    void ToggleSizzle(bool to);

    float _cookPerTick = 0.025f; // added in each physics step
    Ref<AudioSource> _sizzlingSource, _fireSource;
    float _sizzlingVol = 0.25f, _sizzlingVolTweenTime = 0.5f;
    Ref<ParticleSystem> _smokeParticles, _grillParticles;
    bool _isUnlocked = false;

    std::vector<Ref<Item>> _items; // that were in the fire since the last step
    bool _isSizzling = false;
};
