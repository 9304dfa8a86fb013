#pragma once
#include "core/OfflineIdentity.h"
#include "engine/core/Format.h"

// The interface of the store platform for the game's screens. There is no platform here: ids and names come from the
// device.

struct CSteamID {
    uint64_t m_SteamID = 0;

    static const CSteamID Nil;
    bool operator==(const CSteamID&) const = default;
};
inline constexpr CSteamID CSteamID::Nil;

struct AppId_t {
    uint32_t m_AppId = 0;
};

enum class EOverlayToStoreFlag { k_EOverlayToStoreFlag_None };

enum class ESteamNetworkingAvailability {
    k_ESteamNetworkingAvailability_CannotTry = -102,
    k_ESteamNetworkingAvailability_Failed = -101,
    k_ESteamNetworkingAvailability_Previously = -100,
    k_ESteamNetworkingAvailability_Retrying = -10,
    k_ESteamNetworkingAvailability_Unknown = 0,
    k_ESteamNetworkingAvailability_NeverTried = 1,
    k_ESteamNetworkingAvailability_Waiting = 2,
    k_ESteamNetworkingAvailability_Attempting = 3,
    k_ESteamNetworkingAvailability_Current = 100,
};

struct SteamRelayNetworkStatus_t {
    ESteamNetworkingAvailability m_eAvail =
        ESteamNetworkingAvailability::k_ESteamNetworkingAvailability_Unknown;
    std::string m_debugMsg;
};

class SteamUser {
public:
    static CSteamID GetSteamID() { return {OfflineIdentity::UserId()}; }
};

class SteamFriends {
public:
    static std::string GetPersonaName() { return OfflineIdentity::DisplayName(); }
    static std::string GetFriendPersonaName(CSteamID id) {
        return id == SteamUser::GetSteamID() ? GetPersonaName()
                                             : Format("Player {0:D4}", id.m_SteamID % 10000);
    }
    static void ActivateGameOverlay(std::string_view) { OfflineIdentity::ReportUnavailable("Steam friends"); }
    static void ActivateGameOverlayInviteDialog(CSteamID) {
        OfflineIdentity::ReportUnavailable("Steam invites");
    }
    static void ActivateGameOverlayToStore(AppId_t, EOverlayToStoreFlag) {
        OfflineIdentity::ReportUnavailable("Steam store");
    }
};
