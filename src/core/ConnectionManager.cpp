#include "core/ConnectionManager.h"
#include "core/GameInfo.h"
#include "core/GameRules.h"
#include "core/SaveManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"

FIELDS(ConnectionManager, Port)

void ConnectionManager::OnCreate() {
    Instance = this;
    Network::OnClientState().Add(this, &ConnectionManager::OnClientConnectionState);
    Network::OnConnection().Add(this, &ConnectionManager::OnConnection);
}

void ConnectionManager::CreateOfflineLobby() {
    OnConnecting();
    GameInfo::GenerateSeed();
    // Without this test a second host would silently join the first one's session.
    if (!Network::StartServer(static_cast<uint16_t>(Port))) {
        _returnToMenuRequested = true;
        return;
    }
    Network::StartClient("localhost", static_cast<uint16_t>(Port));
}

void ConnectionManager::JoinOfflineLobby() {
    OnConnecting();
    _clientConnectionExpected = true;
    if (!Network::StartClient("localhost", static_cast<uint16_t>(Port))) _returnToMenuRequested = true;
}

void ConnectionManager::LeaveTransport() {
    _clientConnectionExpected = _returnToMenuRequested = false; // a stop that was asked for is no loss
    Network::StopClient();
    Network::StopServer();
}

void ConnectionManager::OnClientConnectionState(NetState state) {
    if (state == NetState::Starting) _clientConnectionExpected = true;
    if (state == NetState::Stopping) SaveManager::SaveServer(true); // the host's; everybody is still there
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
