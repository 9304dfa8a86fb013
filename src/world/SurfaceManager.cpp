#include "world/SurfaceManager.h"
#include "core/GameInfo.h"
#include "world/WaterManager.h"

FIELDS(SurfaceManager::SurfaceType, StepSoundName, Transforms)
FIELDS(SurfaceManager, _surfaceTypes)

void SurfaceManager::OnCreate() {
    Instance = this;
    for (const SurfaceType& type : _surfaceTypes)
        for (const Ref<Object>& surface : type.Transforms)
            if (surface) _stepSounds[surface] = type.StepSoundName;
}

const std::string& SurfaceManager::GetStepSound(const Object* surface, Vec3 position) {
    const GameInfo& game = **GameInfo::Instance;
    if (!Instance) return game.DefaultStepSound;
    if (surface && surface->Tag() == "Boat") return game.BoatStepSound;
    if (WaterManager::IsUnderWater(position)) return game.WaterStepSound;
    auto known = Instance->_stepSounds.find(const_cast<Object*>(surface));
    return known == Instance->_stepSounds.end() ? game.DefaultStepSound : known->second;
}
