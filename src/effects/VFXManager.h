#pragma once
#include "effects/EffectStage.h"
#include "engine/core/World.h"

// Large effects with several parts, by name, from World/Effects. They have their own names, separate from
// ParticleManager's:
//     VFXManager::Play("WaterExplosion", position);
class VFXManager : public EffectStage {
    COMPONENT(VFXManager, EffectStage)
public:
    static void Play(std::string_view type, Vec3 position, Vec3 direction = {});

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<VFXManager>> _instance;
};
