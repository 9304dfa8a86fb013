#include "world/WaterManager.h"
#include "GameFramework/Setter.h"
#include "engine/net/Network.h"
#include "engine/scene/Time.h"

FIELDS(WaterManager, _itemMinForce, _itemAngularVelocity, _itemWaterMaxVelocity, _itemBouyancy,
       _itemWaterDrag, _itemAngularWaterDrag, _boatWaterForce, _mainWater)

void WaterManager::OnCreate() {
    _modelScale = _mainWater->LocalScale().x;
    _waterLevel = _mainWater->Position().y;
    Setter::SetSingleInstance(_instance, this);
    Network::OnTick().Add(this, [] { OnTickUpdate(); });
}

void WaterManager::OnTickUpdate() {
    if (!_instance) return;
    double tickTime = static_cast<double>(Network::Tick()) / Network::TickRate();
    _instance->_waveOffset = tickTime - Time::Now();
}

double WaterManager::Wave::At(Vec3 place, double time) const {
    return height * std::sin(Dot(place, direction) * frequency + time * speed);
}

float WaterManager::GetWaterHeight(Vec3 worldPos) {
    const WaterManager& water = **_instance;
    double time = Time::Now() + water._waveOffset;
    double waves = water._waves[0].At(worldPos, time) + water._waves[1].At(worldPos, time);
    return water._waterLevel + static_cast<float>(waves) * water._modelScale;
}

float WaterManager::WaterHeight() { return _instance->_mainWater->Position().y; }

WaterManager::WaterInfo WaterManager::GetWaterInfo(Vec3 worldPos) {
    float depth = GetWaterHeight(worldPos) - worldPos.y;
    return {depth >= 0, depth};
}
