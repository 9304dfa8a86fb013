#pragma once
#include "core/Steam.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"

enum class DisconnectReason { None, WithUI, Kicked, Banned };

// Lobbies as the menu asks for them. All lead to a session on this device.
class SteamManager {
public:
    static constexpr CSteamID CurrentLobbyID = CSteamID::Nil;
    static constexpr bool IsDev = false;

    static void CreateLobby();
    static void JoinLobby(uint64_t lobbyID);
    static void JoinFriend(CSteamID friendID);
    static void LeaveLobby(DisconnectReason reason = DisconnectReason::None);
    static bool IsCurrentLobbyMember(CSteamID user);

    // Tells that there are no relays, for the menu to show; always false.
    static bool RefreshRelayStatus();
    static inline Static<Event<const SteamRelayNetworkStatus_t&>> OnRelayStatus;
};
