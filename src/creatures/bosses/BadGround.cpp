#include "creatures/bosses/BadGround.h"
#include "core/GameInfo.h"
#include "core/PlayerManager.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"

void BadGround::Add(Vec3 spot, float seconds) {
    _spots.push_back({spot, Time::Now() + seconds});
    _last = spot;
}

float BadGround::DistanceToLast(Vec3 place) const {
    return _last ? Flat(place - *_last).Length() : Physics::Unlimited;
}

void BadGround::Harm(float radius, void (PlayerVitals::*harm)()) {
    std::erase_if(_spots, [](const Spot& spot) { return Time::Now() > spot.until; });
    Hit buffer[8];
    for (const Spot& spot : _spots)
        for (const Hit& hit :
             Physics::OverlapSphere(buffer, spot.position, radius, GameInfo::Instance->PlayerLayers))
            if (Player* player = PlayerManager::GetPlayerFromBodyPart(hit.object))
                (*player->Vitals().*harm)();
}
