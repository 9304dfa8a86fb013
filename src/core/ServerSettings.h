#pragma once
#include "core/Difficulty.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"

struct ServerSaveObject;

// Settings that all peers of a session share; only the host changes them. Stands in the scene "Game".
class ServerSettings : public NetComponent {
    COMPONENT(ServerSettings, NetComponent)
public:
    static inline Static<Ref<ServerSettings>> Instance;
    static bool UseFriendlyFire() { return Instance->_useFriendlyFire; }
    static bool OneShotEnabled() { return Instance->_useOneShot; }
    static const std::string& WorldId() { return Instance->_worldId; } // empty if the world isn't saved

    // A guest shows who it is by a secret that only the world's true host can read, only in this session, and only if
    // the guest has joined that host: another guest who hosts a world with the same id learns nothing that opens the
    // true one.
    static std::string SealForHost(const std::string& secret);
    static std::string OpenAsHost(const std::string& sealed); // empty if it isn't for this world and session
    static const std::string& WorldKey() { return Instance->_worldKey; }

    // The values applied last; they stay when a session ends.
    static inline Static<::Difficulty> Difficulty{::Difficulty::Default};
    static inline Static<float> HealthMultiplier{1.0f}; // of creatures
    static inline Static<float> DamageMultiplier{1.0f}; // to players

    // Only the host can call these; on other peers they do nothing.
    void SetDifficulty(::Difficulty difficulty);
    void ToggleFriendlyFire(bool to);
    void ToggleOneShot();

protected:
    void OnCreate() override;
    void OnServerStart() override;
    void OnClientStart() override;

private:
    static std::string Address();
    void WriteWorld(ServerSaveObject& world);
    void OnDifficultyChange(uint8_t previous, uint8_t next, bool asServer);

    Sync<bool> _useFriendlyFire{this, 0, true};
    Sync<bool> _useOneShot{this, 1, false};
    Sync<uint8_t> _difficulty{this, 2, 1, &ServerSettings::OnDifficultyChange};
    Sync<std::string> _worldId{this, 3}, _worldKey{this, 4}, _sessionId{this, 5};
};
