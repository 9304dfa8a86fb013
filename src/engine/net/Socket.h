#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct _ENetHost;
struct _ENetPeer;

// What came in through a socket. Nothing is handled while the socket works, so handlers may close it.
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
    static constexpr size_t DatagramSize = 1200; // of an unreliable packet
    // Numbers of peers are numbers of connections; 1 is the host's own.
    static constexpr uint32_t FirstPeer = 2;

    // None when the port is taken.
    static std::unique_ptr<Socket> Listen(uint16_t port);
    // None when the address isn't one. Whether someone is there shows later.
    static std::unique_ptr<Socket> Connect(const std::string& address, uint16_t port);
    // Tells the peers.
    ~Socket();

    void Receive(Inbox& inbox);
    void Send(uint32_t peer, const std::vector<uint8_t>& bytes, bool reliable);
    void Flush();
    void Close(uint32_t peer);

    std::string Address(uint32_t peer) const;
    float RoundTrip(uint32_t peer) const; // seconds

private:
    explicit Socket(_ENetHost* host) : _host(host) {}
    _ENetPeer* Find(uint32_t peer) const;

    _ENetHost* _host;
    std::vector<_ENetPeer*> _peers; // from FirstPeer on; none for those that are gone
};
