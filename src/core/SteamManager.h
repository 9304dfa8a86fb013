#pragma once
#include "core/Steam.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"

enum class DisconnectReason { None, WithUI, Kicked, Banned };

// The lobbies that the menu asks for. All of them lead to a session on this device.
class SteamManager {
public:
    static constexpr CSteamID CurrentLobbyID = CSteamID::Nil;
    static constexpr bool IsDev = false;
    static constexpr AppId_t StorePage{}; // there is none

    static void CreateLobby();
    static void JoinLobby(uint64_t lobbyID);
    static void JoinFriend(CSteamID friendID); // not used yet
    static void LeaveLobby(DisconnectReason reason = DisconnectReason::None);
    static bool IsCurrentLobbyMember(CSteamID user); // not used yet

    // Always false: there are no relays. The menu shows that.
    static constexpr auto RelayStatus =
        ESteamNetworkingAvailability::k_ESteamNetworkingAvailability_CannotTry;
    static bool RefreshRelayStatus();
    static inline Static<Event<const SteamRelayNetworkStatus_t&>> OnRelayStatus;
};
