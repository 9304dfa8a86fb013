#include "effects/VFXManager.h"
#include "GameFramework/Setter.h"

FIELDS(VFXManager)

void VFXManager::OnCreate() {
    EffectStage::OnCreate();
    Setter::SetSingleInstance(_instance, this);
}

void VFXManager::Play(std::string_view type, Vec3 position, Vec3 direction) {
    if (_instance) _instance->Show(type, position, direction);
}
