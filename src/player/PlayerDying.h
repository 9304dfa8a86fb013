#pragma once
#include "engine/net/NetComponent.h"

class DeadPlayer;
class Item;
class Player;

// A player whose health is gone leaves a body and looks at it from outside, until a friend slaps it back to life or the
// player respawns. The character itself stays in the session, hidden.
class PlayerDying : public NetComponent {
    COMPONENT(PlayerDying, NetComponent)
public:
    bool IsDead() const { return _isDead; } // as everybody sees it here
    // The body; none while alive, or before this peer has heard of it.
    const Ref<::DeadPlayer>& DeadPlayer() const { return _deadPlayer; }
    void SetDeadPlayer(::DeadPlayer* deadPlayer);
    // So far that the things of who dies there are washed ashore, to where he begins anew.
    static bool IsOutAtSea(Vec3 place);
    static Vec3 PlaceOfThings(Vec3 deathPos);

    // ---- Owner only
    // Begins anew at the island's spawn point; what was in the pockets lies where the body was.
    void RequestNormalRespawnFromUI();
    // Gets up where the body lies, on request with all that DeathPanel grants.
    void RequestInPlaceResurrect(bool healToFull);

    // ---- When this peer hears of it
    void DeathEffects();
    void ResurrectEffect(bool respawned);

    // ---- Host only
    void ServerDie(Vec3 force);
    void ServerResurrect();
    void ServerRespawn(Vec3 deathPos, Quat deathRot);
    // What fell out of the hands and still belongs to the dead, as long as nobody else takes it.
    Item* ItemLeftBehind() const;

protected:
    void OnFrame() override;

private:
    void DestroyBody();
    Vec3 PlaceToGetUp() const;

    Ref<Player> _player;
    float _standingHeight = 0.9f; // of the middle of a player over the ground

    bool _isDead = false;
    bool _advancedReviveRewardsPending = false;
    Ref<::DeadPlayer> _deadPlayer;
    Vec3 _lastDeadPlayerPos;
    float _lastDeadPlayerRot = 0;

    Ref<Item> _heldItemBeforeDeath;
    int _heldItemSlotBeforeDeath = -1;
};
