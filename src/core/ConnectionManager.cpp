#include "core/ConnectionManager.h"
#include "core/GameInfo.h"
#include "core/GameRules.h"
#include "core/SaveManager.h"
#include "core/Steam.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"

FIELDS(ConnectionManager, Port)

void ConnectionManager::OnCreate() {
    Instance = this;
    Network::OnClientState().Add(this, &ConnectionManager::OnClientConnectionState);
    Network::OnConnection().Add(this, &ConnectionManager::OnConnection);
}

static bool StartClient(uint16_t port) { return Network::StartClient("localhost", port); }

bool ConnectionManager::StartAtAPort(bool (*start)(uint16_t port)) {
    for (int i = 0; i < MostHosts; i++)
        if (start(static_cast<uint16_t>(Port + i))) return true;
    return false;
}

void ConnectionManager::CreateOfflineLobby() {
    OnConnecting();
    GameInfo::GenerateSeed();
    if (StartAtAPort(&Network::StartServer))
        StartClient(static_cast<uint16_t>(Port)); // same process: the port doesn't matter
    else
        _returnToMenuRequested = true; // a client would join another game's session
}

void ConnectionManager::JoinOfflineLobby() {
    OnConnecting();
    _clientConnectionExpected = true;
    if (StartAtAPort(&StartClient)) return;
    LogWarning("Nobody hosts on this device");
    _returnToMenuRequested = true;
}

bool ConnectionManager::CreateOnlineLobby(int) {
    CreateOfflineLobby();
    return Network::IsServer();
}

bool ConnectionManager::JoinOnlineLobby(CSteamID) {
    JoinOfflineLobby();
    return true;
}

void ConnectionManager::LeaveTransport() {
    _clientConnectionExpected = _returnToMenuRequested = false; // the player asked for this stop
    Network::StopClient();
    Network::StopServer();
}

void ConnectionManager::OnClientConnectionState(NetState state) {
    if (state == NetState::Starting) _clientConnectionExpected = true;
    if (state == NetState::Stopping) SaveManager::SaveServer(true); // all players are still there
    if (state != NetState::Stopped || !_clientConnectionExpected) return;
    _clientConnectionExpected = false;
    _returnToMenuRequested = true;
}

void ConnectionManager::OnConnection(Connection connection, bool isHere) {
    if (isHere && !GameRules::Current->Guests && !connection.IsHost()) return Network::Kick(connection);
    if (isHere) Network::Spawn(Instantiate(GameInfo::Instance->ClientTemplate), connection);
}

void ConnectionManager::OnFrame() {
    if (!_returnToMenuRequested) return;
    _returnToMenuRequested = false;
    OnConnectionLost();
}
