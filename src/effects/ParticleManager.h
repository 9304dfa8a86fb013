#pragma once
#include "effects/EffectStage.h"
#include "engine/core/World.h"

// Small particle effects by name, from World/Effects:
//     ParticleManager::Play("Smoke", position, Vec3::Up);
class ParticleManager : public EffectStage {
    COMPONENT(ParticleManager, EffectStage)
public:
    static void Play(std::string_view type, Vec3 position, Vec3 direction = {});

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<ParticleManager>> _instance;
};
