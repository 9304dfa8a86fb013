#include "creatures/bosses/BossTumble.h"
#include "core/GameInfo.h"
#include "engine/physics/Body.h"

FIELDS(BossTumble, Seconds, UpVel, RandVel, AngVel)

void BossTumble::Whirl(Body& body) const {
    body.SetVelocity(Vec3::Up * UpVel + GameInfo::Random->OnUnitSphere() * RandVel);
    body.SetAngularVelocity(body.Rotation().Forward() * AngVel);
}
