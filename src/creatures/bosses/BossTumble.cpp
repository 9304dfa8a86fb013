#include "creatures/bosses/BossTumble.h"
#include "GameFramework/Chance.h"
#include "engine/physics/Body.h"

FIELDS(BossTumble, Seconds, UpVel, RandVel, AngVel)

void BossTumble::Whirl(Body& body) const {
    body.SetVelocity(Vec3::Up * UpVel + Chance->OnUnitSphere() * RandVel);
    body.SetAngularVelocity(body.Rotation().Forward() * AngVel);
}
