#include "world/SurfaceManager.h"
#include "core/GameInfo.h"
#include "world/WaterManager.h"

FIELDS(SurfaceManager::SurfaceType, StepSoundName, Transforms, Names)
FIELDS(SurfaceManager, _surfaceTypes, _groundStepSound)

void SurfaceManager::OnCreate() {
    Instance = this;
    for (const SurfaceType& type : _surfaceTypes) {
        for (const Ref<Object>& surface : type.Transforms)
            if (surface) _stepSounds[surface] = type.StepSoundName;
        for (const std::string& name : type.Names) _stepSoundsByName[name] = type.StepSoundName;
    }
}

const std::string& SurfaceManager::GetStepSound(const Object* surface, Vec3 position) {
    const GameInfo& game = **GameInfo::Instance;
    if (!Instance) return game.DefaultStepSound;
    if (surface && surface->Tag() == "Boat") return game.BoatStepSound;
    if (WaterManager::IsUnderWater(position)) return game.WaterStepSound;
    return GetDryStepSound(surface);
}

const std::string& SurfaceManager::GetDryStepSound(const Object* surface) {
    return Instance && surface ? Instance->SoundOf(*surface) : GameInfo::Instance->DefaultStepSound;
}

const std::string& SurfaceManager::SoundOf(const Object& surface) const {
    if (auto known = _stepSounds.find(const_cast<Object*>(&surface)); known != _stepSounds.end())
        return known->second;
    if (auto named = _stepSoundsByName.find(surface.Name()); named != _stepSoundsByName.end())
        return named->second;
    return _groundStepSound.empty() ? GameInfo::Instance->DefaultStepSound : _groundStepSound;
}
