#pragma once
// The client's side of a session. For the sources of this folder only.

#include "engine/net/Connection.h"
#include "engine/net/Outbox.h"
#include "engine/net/Socket.h"
#include <set>

class NetClient {
public:
    bool Start(const std::string& address, uint16_t port);
    void Stop();
    Connection LocalConnection() const { return _connection; }
    Farewell LastFarewell() const { return _farewell; }
    double HostSilence() const;

    void Receive();
    // A bad message of the host costs no other message. After a packet full of bad messages the client leaves.
    void Read(const uint8_t* packet, size_t size);
    void Send();
    // Sends NetSession::message to the host.
    void SendCall(bool reliable);
    void TakeForHost(std::vector<uint8_t>& packet) { _outbox.Take(packet); }

private:
    void ReadOne(MessageReader& message);
    void ReadJoined(MessageReader& message);
    void ReadLeave(MessageReader& message);
    void StartAll(const std::vector<uint32_t>& members);
    void Join();
    void ReportScenes();

    std::unique_ptr<Socket> _socket; // none on the host
    uint32_t _run = 0;               // changes when the client stops, so that code notices after a callback
    Outbox _outbox{nullptr, Socket::FirstPeer};
    Inbox _inbox;
    std::vector<uint8_t> _fromOwnHost;
    Connection _connection;
    Farewell _farewell = Farewell::LineBroke;
    double _lastHeard = 0;         // real seconds
    std::set<std::string> _scenes; // scenes that the host knows of
};
