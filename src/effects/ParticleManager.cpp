#include "effects/ParticleManager.h"
#include "GameFramework/Setter.h"

FIELDS(ParticleManager)

void ParticleManager::OnCreate() {
    EffectStage::OnCreate();
    Setter::SetSingleInstance(_instance, this);
}

void ParticleManager::Play(std::string_view type, Vec3 position, Vec3 direction) {
    if (_instance) _instance->Show(type, position, direction);
}
