#pragma once
#include "core/Appearance.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

struct ServerSaveObject;

// A player's character, one for each connection: the owner's own body there, and what others see of it elsewhere.
class Player : public NetComponent {
    COMPONENT(Player, NetComponent)
public:
    static inline Static<Ref<Player>> LocalPlayer; // of this peer's client

    uint64_t SteamID() const { return _steamID; }
    bool IsCrouching() const { return _isCrouching; }
    bool IsAfk() const { return _isAfk; }
    bool IsBean() const { return _isBean; }
    Vec3 Position() const { return object.Position(); }
    bool IsBody(const Object& part) const { return &part == &object; }

    // ---- Host only
    static void Spawn(Connection owner, const Appearance& appearance, uint64_t steamID);
    void ReceivePose(Vec3 position, Vec2 rotation, bool onBoat, bool teleport);
    void SetIsCrouching(bool isCrouching) { _isCrouching = isCrouching; }
    void SetIsAfk(bool isAfk, bool fromPause);
    void SetFinishedTutorial() { _serverHasFinishedTutorial = true; }
    bool ServerHasFinishedTutorial() const { return _serverHasFinishedTutorial; }

    // ---- Host to owner
    TargetCall<Vec3, float> RPCTeleport{this, 0, &Player::LocalTeleport};

protected:
    void OnServerStart() override;
    void OnClientStart() override;
    void OnClientStop() override;

private:
    void WriteWorld(ServerSaveObject& world);
    void LocalTeleport(Vec3 position, float yaw);

    Sync<uint64_t> _steamID{this, 0};
    Sync<bool> _isCrouching{this, 1}, _isAfk{this, 2}, _isBean{this, 3};
    bool _serverHasFinishedTutorial = false;
    bool _afkFromPause =
        true; // who changed the away flag last; the pause screen doesn't undo what others set
};
