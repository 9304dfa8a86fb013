#include "fishing/FishingLine.h"
#include "core/GameInfo.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "fishing/Bait.h"
#include "items/Item.h"
#include "world/WaterManager.h"

FIELDS(FishingLine, _float, _ripples)

static constexpr int Bows = 12;                // parts of the line between tip and float
static constexpr float DeepestBow = 0.05f;     // for each metre of its way; it could also lie on the water
static constexpr float ScaleByDistance = 0.2f; // of the float, for each metre
static constexpr Vec3 FloatTop{0, 0.2f, 0};
static constexpr float SinkSpeed = 6;        // of the way, a second
static constexpr float FloatDistance = 0.3f; // from the bait, when both hang in the air

void FishingLine::OnCreate() {
    LineRenderer::OnCreate();
    SetPointCount(Bows + 1);
}

void FishingLine::Show(Vec3 tip, const Bait& bait) {
    PlaceFloat(tip, bait);
    bool isWaiting = bait.IsUnderWater() && !bait.ItemOnBait(); // below the float nothing is seen of it
    Vec3 end = bait.object.Position(), way = (isWaiting ? _float->ToWorld(FloatTop) : end) - tip;
    float distance = way.Length(), slack = std::max(bait.LineLength() - Distance(end, tip), 0.0f);
    float depth = std::min(std::sqrt(0.375f * distance * slack), DeepestBow * distance); // of a shallow bow
    if (bait.ItemOnBait()) depth = 0;
    for (int i = 0; i <= Bows; i++) {
        float place = static_cast<float>(i) / Bows;
        Vec3 point = tip + way * place - Vec3::Up * (4 * depth * place * (1 - place));
        if (isWaiting) point.y = std::max(point.y, WaterManager::GetWaterHeight(point));
        SetPoint(i, point);
    }
}

void FishingLine::PlaceFloat(Vec3 tip, const Bait& bait) {
    Vec3 end = bait.object.Position(), hanging = end + (tip - end).Normalized() * FloatDistance;
    Vec3 surface{end.x, WaterManager::GetWaterHeight(end), end.z};
    bool isInWater = hanging.y < surface.y, isAfloat = isInWater && !bait.ItemOnBait();
    Vec3 target = isAfloat ? surface : hanging;
    // A bite pulls it under, but not at once.
    float share = isInWater && bait.ItemOnBait() ? SinkSpeed * Time::Delta() : 1;
    _float->SetPose(Lerp(_float->Position(), target, share),
                    isAfloat ? Quat() : Quat::FromTo(Vec3::Up, tip - end));
    // It can be seen from afar.
    const Camera* eyes = *GameInfo::CurCamera;
    float distance = eyes ? Distance(eyes->object.Position(), surface) : 0;
    _float->SetLocalScale(Vec3::One * std::max(1.0f, distance * ScaleByDistance));

    float way = (tip.y - surface.y) / std::max(tip.y - end.y, 0.1f); // to where the line goes under
    _ripples->object.SetPosition(isAfloat ? surface : Lerp(tip, end, way));
    if (isInWater != _ripples->IsPlaying()) isInWater ? _ripples->Play() : _ripples->Stop();
}
