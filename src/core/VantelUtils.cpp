#include "core/VantelUtils.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "core/RigidbodySync.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "items/Item.h"
#include "player/Player.h"

static constexpr float MinimumSimulatedDeltaTime = 1 / 30.0f; // springs burst in longer steps
static constexpr float StationarySpeed = 0.1f;
static constexpr float SkyHeight = 100;

Vec3 VantelUtils::GetAngularVelocityToTarget(Quat current, Quat target) {
    float degrees;
    Vec3 axis;
    (target * current.Inverse()).ToAngleAxis(degrees, axis);
    return axis * (DeltaAngle(0, degrees) * DegToRad);
}

void VantelUtils::SimulateSpringRotation(Quat& currentRot, Vec3& angVel, Quat targetRot, float speed,
                                         float damping) {
    for (float remaining = Time::Delta(); remaining > 0; remaining -= MinimumSimulatedDeltaTime) {
        float step = std::min(MinimumSimulatedDeltaTime, remaining);
        angVel += GetAngularVelocityToTarget(currentRot, targetRot) * (speed * step);
        angVel *= std::exp(-damping * step);
        currentRot = (Quat::Euler(angVel * step) * currentRot).Normalized();
    }
}

bool VantelUtils::AreVectorsEqual(Vec3 a, Vec3 b, float epsilon) {
    return (a - b).SqrLength() < epsilon * epsilon;
}

bool VantelUtils::AreQuaternionsEqual(Quat a, Quat b, float epsilon) {
    return std::abs(Dot(a, b)) > 1 - epsilon;
}

bool VantelUtils::CheckIfStationary(const Body& rigToCheck) {
    constexpr float limit = StationarySpeed * StationarySpeed;
    return rigToCheck.Velocity().SqrLength() < limit && rigToCheck.AngularVelocity().SqrLength() < limit;
}

bool VantelUtils::AllPlayersNearbyCheck(Vec3 point, float dist) {
    return std::all_of(PlayerManager::Players->begin(), PlayerManager::Players->end(),
                       [&](const Ref<Player>& player) {
                           return player && (player->Position() - point).SqrLength() < dist * dist;
                       });
}

bool VantelUtils::TryMoveItemFromUnderLevel(Item& item) {
    Vec3 place = item.object.Position();
    float height = SkyHeight - place.y;
    LayerMask level = GameInfo::Instance->LevelLayer;
    Hit ground = Physics::Raycast({place.x, SkyHeight, place.z}, -Vec3::Up, height, level, Triggers::Ignore);
    // Ground can't be seen from below. What can is a jetty or a roof, under which things may well be.
    if (!ground || Physics::Raycast(place, Vec3::Up, height, level, Triggers::Ignore)) return false;
    if (item.RigidbodySync()->IsSimulatedLocal())
        item.RigidbodySync()->StartSimulateLocal(ground.point + Vec3::Up * item.ModelHeight(), Quat());
    return true;
}
