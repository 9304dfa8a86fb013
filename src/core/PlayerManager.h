#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/math/Vector.h"

class Object;
class Player;

// The players that this peer knows.
class PlayerManager {
public:
    using List = std::vector<Ref<Player>>;
    static inline Static<List> Players; // in the order in which they came
    static inline Static<List> AlivePlayers;
    static inline Static<List> OtherPlayers; // not this peer's own
    // Raised whenever somebody may have come, gone, died or come back.
    static inline Static<Event<>> OnPlayerAmountChange;
    static inline Static<bool> InGodMode{false}; // for developers: nothing hurts, and one can jump on air

    static void AddPlayer(Player* player);
    static void RemovePlayer(Player* player);
    static void OnPlayerDied(Player* player);
    static void OnPlayerResurrected(Player* player);

    static Player* GetPlayer(uint64_t steamID);
    // Whose body, or whose body as others see it, that object is.
    static Player* GetPlayerFromBodyPart(const Object* part);
    // Whether it is what this peer's own player bumps into things with.
    static bool IsLocalPlayer(const Object& part);
    // None when nobody lives, or none is to be seen.
    static Player* GetRandomAlivePlayer();
    static Player* GetNearestAlivePlayer(Vec3 position);
    static Player* GetVisiblePlayer(Vec3 from);
};
