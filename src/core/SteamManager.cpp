#include "core/SteamManager.h"
#include "core/ConnectionManager.h"
#include "engine/core/Log.h"

void SteamManager::CreateLobby() {
    if (ConnectionManager::Instance) ConnectionManager::Instance->CreateOfflineLobby();
}

void SteamManager::JoinLobby(uint64_t lobbyID) {
    LogWarning("Steam lobby IDs are unavailable. Starting a local connection instead.");
    if (ConnectionManager::Instance) ConnectionManager::Instance->JoinOnlineLobby({lobbyID});
}

void SteamManager::JoinFriend(CSteamID) { OfflineIdentity::ReportUnavailable("Steam friend joining"); }

void SteamManager::LeaveLobby(DisconnectReason) {
    if (ConnectionManager::Instance) ConnectionManager::Instance->LeaveTransport();
}

bool SteamManager::IsCurrentLobbyMember(CSteamID user) {
    return user != CSteamID::Nil && user == SteamUser::GetSteamID();
}

bool SteamManager::RefreshRelayStatus() {
    OnRelayStatus(SteamRelayNetworkStatus_t{RelayStatus, "Steam support is disabled"});
    return false;
}
