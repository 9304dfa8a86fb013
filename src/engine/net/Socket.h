#pragma once
#include <cstdint>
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
        size_t begin = 0, size = 0; // of the packet
    };
    std::vector<Event> events;
    std::vector<uint8_t> bytes;

    void Clear() {
        events.clear();
        bytes.clear();
    }
};

// Packets over UDP, between processes on this device only.
class Socket {
public:
    static constexpr size_t DatagramSize = 1200; // bytes of an unreliable packet, at most
    // Peers and connections have the same numbers. 1 is the host's client, which needs no socket.
    static constexpr uint32_t FirstPeer = 2;

    // Returns none when the port is taken.
    static std::unique_ptr<Socket> Listen(uint16_t port);
    // Returns none when the address is wrong, or when nobody listens at the port.
    static std::unique_ptr<Socket> Connect(const std::string& address, uint16_t port);
    // Tells the peers that the socket closes.
    ~Socket();

    // Receives as much as one frame can take. The rest waits for the next frame.
    void Receive(Inbox& inbox);
    void Send(uint32_t peer, const std::vector<uint8_t>& bytes, bool reliable);
    void Flush();
    // Closes the connection at once. Nothing more is received from this peer.
    void Close(uint32_t peer);

    std::string Address(uint32_t peer) const;
    float RoundTrip(uint32_t peer) const; // seconds

private:
    explicit Socket(_ENetHost* host) : _host(host) {}
    _ENetPeer* Find(uint32_t peer) const;
    void MakeRoom();
    void Take(const _ENetEvent& event, Inbox& inbox);

    _ENetHost* _host;
    std::unordered_map<uint32_t, _ENetPeer*> _peers;
    uint32_t _nextPeer = FirstPeer;
};
