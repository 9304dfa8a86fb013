#include "fishing/CatchFight.h"
#include "GameFramework/Chance.h"
#include "effects/ParticleManager.h"
#include "engine/math/Math.h"
#include "engine/math/Quat.h"
#include "engine/physics/Body.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "world/WaterManager.h"

static constexpr float Push = 14;                      // m/s² of one that is fresh
static constexpr float LeastStrength = 0.35f;          // or it gives up
static constexpr float Tiredness = 0.5f;               // of a very light one, after each rush
static constexpr float WidestTurn = 75, Dive = -0.35f; // degrees from the way off, and how steep against it

void CatchFight::Struggle(Item& item, Vec3 tip) {
    Vec3 position = item.object.Position();
    bool canFight = item.IsAlive() && WaterManager::IsUnderWater(position) && _strength > LeastStrength;
    if (!canFight) {
        _isRushing = false;
        return;
    }
    _seconds -= Time::StepLength();
    if (_seconds <= 0) ChangeMind(item, position - tip);
    if (_isRushing) item.Rig()->AddForce(_way * (Push * _strength), ForceMode::Acceleration);
}

void CatchFight::ChangeMind(const Item& item, Vec3 away) {
    Random& random = Chance;
    _isRushing = !_isRushing;
    _seconds = _isRushing ? random.Float(0.5f, 1) : random.Float(1, 2);
    if (!_isRushing) return;
    Vec3 surface = item.object.Position();
    surface.y = WaterManager::GetWaterHeight(surface);
    ParticleManager::Play("WaterSplash", surface);
    _way = Quat::AngleAxis(random.Float(-WidestTurn, WidestTurn), Vec3::Up) * Flat(away).Normalized();
    _way.y = Dive;
    _strength *= 1 - Tiredness / (1 + std::sqrt(item.Weight()));
}
