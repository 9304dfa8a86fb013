#include "engine/net/Socket.h"
#include "engine/core/Log.h"
#include <enet/enet.h>

static constexpr size_t MaxClients = 16;
static constexpr size_t MaxPacket = 1 << 22;
static constexpr enet_uint32 Mtu = ENET_PROTOCOL_MAXIMUM_MTU; // the device itself carries much more
// Milliseconds without an answer: while joining, and once joined, when a peer may be busy loading.
static constexpr enet_uint32 JoinTimeout = 3000, MinTimeout = 10000, MaxTimeout = 30000;
enum Channel : enet_uint8 { Reliable, Unreliable, ChannelCount };

static ENetHost* Open(const ENetAddress* address, size_t peers) {
    static bool isReady = enet_initialize() == 0;
    ENetHost* host = isReady ? enet_host_create(address, peers, ChannelCount, 0, 0) : nullptr;
    if (!host) return nullptr;
    for (size_t i = 0; i < peers; i++) host->peers[i].mtu = Mtu;
    host->maximumPacketSize = MaxPacket;
    return host;
}

std::unique_ptr<Socket> Socket::Listen(uint16_t port) {
    ENetAddress address{0, port};
    enet_address_set_host_ip(&address, "127.0.0.1"); // nobody from outside reaches it
    ENetHost* host = Open(&address, MaxClients);
    return std::unique_ptr<Socket>(host ? new Socket(host) : nullptr);
}

std::unique_ptr<Socket> Socket::Connect(const std::string& name, uint16_t port) {
    ENetAddress address{0, port};
    if (enet_address_set_host_ip(&address, name == "localhost" ? "127.0.0.1" : name.c_str()) != 0)
        return nullptr;
    ENetHost* host = Open(nullptr, 1);
    if (!host) return nullptr;
    std::unique_ptr<Socket> socket(new Socket(host));
    ENetPeer* peer = enet_host_connect(host, &address, ChannelCount, 0);
    if (!peer) return nullptr;
    enet_peer_timeout(peer, 0, JoinTimeout, JoinTimeout);
    return socket;
}

Socket::~Socket() {
    for (ENetPeer* peer : _peers)
        if (peer) enet_peer_disconnect_now(peer, 0);
    enet_host_destroy(_host);
}

void Socket::Receive(Inbox& inbox) {
    ENetEvent event;
    while (enet_host_service(_host, &event, 0) > 0) {
        auto number = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(event.peer->data));
        if (event.type == ENET_EVENT_TYPE_CONNECT) {
            // Round trips depend on frames, whose unevenness must not pass for a bad line: nothing is held back.
            enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                         ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
            enet_peer_timeout(event.peer, 0, MinTimeout, MaxTimeout);
            number = FirstPeer + static_cast<uint32_t>(_peers.size());
            event.peer->data = reinterpret_cast<void*>(static_cast<uintptr_t>(number));
            _peers.push_back(event.peer);
            inbox.events.push_back({Inbox::Opened, number});
        } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
            if (number) _peers[number - FirstPeer] = nullptr;
            event.peer->data = nullptr;
            inbox.events.push_back({Inbox::Closed, number});
        } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            const ENetPacket& packet = *event.packet;
            inbox.events.push_back({Inbox::Received, number, inbox.bytes.size(), packet.dataLength});
            inbox.bytes.insert(inbox.bytes.end(), packet.data, packet.data + packet.dataLength);
            enet_packet_destroy(event.packet);
        }
    }
}

_ENetPeer* Socket::Find(uint32_t peer) const {
    size_t index = peer - FirstPeer;
    return index < _peers.size() ? _peers[index] : nullptr;
}

void Socket::Send(uint32_t to, const std::vector<uint8_t>& bytes, bool reliable) {
    ENetPeer* peer = Find(to);
    if (!peer || bytes.empty()) return;
    ENetPacket* packet =
        enet_packet_create(bytes.data(), bytes.size(), reliable ? ENET_PACKET_FLAG_RELIABLE : 0);
    if (enet_peer_send(peer, reliable ? Reliable : Unreliable, packet) == 0) return;
    enet_packet_destroy(packet);
    if (reliable) LogError("A packet of {} bytes can't be sent", bytes.size());
}

void Socket::Flush() { enet_host_flush(_host); }

void Socket::Close(uint32_t to) {
    if (ENetPeer* peer = Find(to)) enet_peer_disconnect_later(peer, 0);
}

std::string Socket::Address(uint32_t to) const {
    ENetPeer* peer = Find(to);
    char text[64] = "";
    if (!peer || enet_address_get_host_ip(&peer->address, text, sizeof text) != 0) return {};
    return Format("{}:{}", text, peer->address.port);
}

float Socket::RoundTrip(uint32_t to) const {
    ENetPeer* peer = Find(to);
    return peer ? static_cast<float>(peer->roundTripTime) / 1000 : 0;
}
