#include "fishing/FishingLine.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "fishing/Bait.h"
#include "items/Item.h"
#include "world/WaterManager.h"

FIELDS(FishingLine, _float, _ripples)

static constexpr int Bows = 12;              // parts of the line between tip and float
static constexpr float FloatDistance = 0.3f; // from the bait, when both hang in the air

void FishingLine::OnCreate() {
    LineRenderer::OnCreate();
    SetPointCount(Bows + 2);
}

void FishingLine::Show(Vec3 tip, const Bait& bait) {
    PlaceFloat(tip, bait);
    Vec3 way = _float->Position() - tip, end = bait.object.Position();
    float distance = way.Length(), slack = std::max(bait.LineLength() - Distance(end, tip), 0.0f);
    float depth = std::sqrt(0.375f * distance * slack); // of a shallow bow
    for (int i = 0; i <= Bows; i++) {
        float place = static_cast<float>(i) / Bows;
        Vec3 point = tip + way * place - Vec3::Up * (4 * depth * place * (1 - place));
        if (point.y < end.y || bait.IsUnderWater())
            point.y = std::max(point.y, WaterManager::GetWaterHeight(point));
        SetPoint(i, point);
    }
    SetPoint(Bows + 1, end);
}

// How far something that looks at the bait pulls the float down. The nearer the bite, the harder.
static float Nibble(const Bait& bait) {
    if (bait.ItemOnBait()) return 0.5f;
    float wait = bait.TimeUnderWater() / std::max(bait.RandomizedCatchTime(), 1.0f);
    auto time = static_cast<float>(Time::Now());
    float tug = std::sin(time * 11) * std::sin(time * 2.7f);
    return wait < 0.6f ? 0 : 0.12f * wait * std::max(tug, 0.0f);
}

void FishingLine::PlaceFloat(Vec3 tip, const Bait& bait) {
    Vec3 end = bait.object.Position(), hanging = end + (tip - end).Normalized() * FloatDistance;
    Vec3 afloat{end.x, WaterManager::GetWaterHeight(end), end.z};
    bool floats = hanging.y < afloat.y;
    _float->SetPose(floats ? afloat - Vec3::Up * Nibble(bait) : hanging,
                    floats ? Quat() : Quat::FromTo(Vec3::Up, tip - end));
    _ripples->object.SetPosition(afloat);
    if (floats != _ripples->IsPlaying()) floats ? _ripples->Play() : _ripples->Stop();
}
