#pragma once
#include "engine/core/Ref.h"
#include "engine/core/World.h"
#include "engine/math/Quat.h"

class Boat;
class Template;

// The session's boat. It comes with the first island and stays when that goes.
class BoatManager {
public:
    static inline Static<Ref<::Boat>> Boat; // none until it has started on this peer

    static bool IsAboard(Vec3 place);

    // A blow against what is seen of it; on the host it moves.
    static void Push(Vec3 impulse, Vec3 point);
    // Host only. The first does nothing when there is one, the second when there is none.
    static void TrySpawnBoat(const Template* plan, Vec3 position, Quat rotation);
    static void TryMoveBoat(Vec3 position, Quat rotation);
};
