#pragma once
#include "engine/net/Connection.h"
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct _ENetEvent;
struct _ENetHost;
struct _ENetPeer;

// The messages that a socket has received. They are handled afterwards, so that handlers may close the socket.
struct Inbox {
    enum Kind : uint8_t { Opened, Received, Closed };
    struct Event {
        Kind kind;
        uint32_t peer;
        size_t begin = 0, size = 0;              // of the packet
        Farewell farewell = Farewell::LineBroke; // of a connection that the other side has closed
    };
    std::vector<Event> events;
    std::vector<uint8_t> bytes;

    void Clear() {
        events.clear();
        bytes.clear();
    }
    void AddPacket(uint32_t peer, const uint8_t* packet, size_t size);
};

// Packets over UDP, between processes on this device only. While time is steady (scene/Time.h), the games of one
// process hand each other their packets directly: each arrives in the next frame, however busy the machine is.
class Socket {
public:
    static constexpr size_t DatagramSize = 1200; // bytes of an unreliable packet, at most
    // Peers and connections have the same numbers. 1 is the host's client, which needs no socket.
    static constexpr uint32_t FirstPeer = 2;

    // Returns none when the port is taken.
    static std::unique_ptr<Socket> Listen(uint16_t port);
    // Returns none when the address is wrong, or when nobody listens at the port.
    static std::unique_ptr<Socket> Connect(const std::string& address, uint16_t port);
    ~Socket(); // tells the peers that this one leaves

    // Receives as much as one frame can take. The rest waits for the next frame.
    void Receive(Inbox& inbox);
    void Send(uint32_t peer, const std::vector<uint8_t>& bytes, bool reliable);
    void Flush();
    // Closes the connection at once. Nothing more is received from this peer.
    void Close(uint32_t peer, Farewell farewell);

    std::string Address(uint32_t peer) const;
    float RoundTrip(uint32_t peer) const; // seconds

private:
    // A peer in the same process, and the number that this socket has there.
    struct Neighbor {
        Socket* socket;
        uint32_t number;
    };

    explicit Socket(_ENetHost* host) : _host(host) {}
    _ENetPeer* Find(uint32_t peer) const;
    void MakeRoom();
    void Take(const _ENetEvent& event, Inbox& inbox);
    void Meet(Socket& neighbor);
    void Part(uint32_t peer, Farewell farewell);

    _ENetHost* _host; // none for a client whose host is in the same process
    std::unordered_map<uint32_t, _ENetPeer*> _peers;
    std::map<uint32_t, Neighbor> _neighbors;
    Inbox _fromNeighbors;
    uint32_t _nextPeer = FirstPeer;
};
