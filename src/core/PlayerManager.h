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
    static inline Static<List> Players; // in the order in which they joined
    static inline Static<List> AlivePlayers;
    static inline Static<List> OtherPlayers; // all but this peer's own
    // Raised when a player may have joined, left, died or been revived.
    static inline Static<Event<>> OnPlayerAmountChange;
    static inline Static<bool> InGodMode{false}; // for developers: no damage, and jumps in mid-air

    static void AddPlayer(Player* player);
    static void RemovePlayer(Player* player);
    static void OnPlayerDied(Player* player);
    static void OnPlayerResurrected(Player* player);

    static Player* GetPlayer(uint64_t steamID);
    // The player whose body the object belongs to, or whose body as others see it.
    static Player* GetPlayerFromBodyPart(const Object* part);
    // Whether the object is the collider of this peer's own player.
    static bool IsLocalPlayer(const Object& part);
    // None when no player is alive, or none is visible.
    static Player* GetRandomAlivePlayer();
    static Player* GetNearestAlivePlayer(Vec3 position);
    static Player* GetVisiblePlayer(Vec3 from);
};
