#include "engine/net/Socket.h"
#include "engine/core/Log.h"
#include <algorithm>
#include <chrono>
#include <enet/enet.h>
#include <span>

static constexpr size_t MaxPeers = 64; // guests, and connections that haven't joined yet
static constexpr size_t MaxPacket = 1 << 22;
static constexpr int SystemBuffer = 1 << 22;                     // bytes; the system may allow less
static constexpr size_t MaxReceived = 1 << 20, MaxEvents = 1000; // bytes and events in a frame
static constexpr auto ReceiveTime = std::chrono::milliseconds(4);
static constexpr enet_uint32 Mtu = ENET_PROTOCOL_MAXIMUM_MTU; // a device carries large datagrams
// Milliseconds without an answer, while joining and afterwards. The other process may be busy loading.
static constexpr enet_uint32 JoinTimeout = 15000, MinTimeout = 10000, MaxTimeout = 30000;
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
    enet_address_set_host_ip(&address, "127.0.0.1"); // other devices can't connect
    ENetHost* host = Open(&address, MaxPeers);
    if (!host) return nullptr;
    host->maximumWaitingData = MaxPacket; // bytes of each peer
    // Leaves room for the datagrams of guests when another process sends junk between two frames.
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, SystemBuffer);
    return std::unique_ptr<Socket>(new Socket(host));
}

std::unique_ptr<Socket> Socket::Connect(const std::string& name, uint16_t port) {
    ENetAddress address{0, port};
    if (enet_address_set_host_ip(&address, name == "localhost" ? "127.0.0.1" : name.c_str()) != 0)
        return nullptr;
    if (Listen(port)) return nullptr; // nobody hosts at a free port
    ENetHost* host = Open(nullptr, 1);
    if (!host) return nullptr;
    std::unique_ptr<Socket> socket(new Socket(host));
    ENetPeer* peer = enet_host_connect(host, &address, ChannelCount, 0);
    if (!peer) return nullptr;
    enet_peer_timeout(peer, 0, JoinTimeout, JoinTimeout);
    return socket;
}

Socket::~Socket() {
    for (auto [number, peer] : _peers) enet_peer_disconnect_now(peer, 0);
    enet_host_destroy(_host);
}

// When all places are taken, drops connections that were begun but not completed. ENet would keep them for half a minute.
// Each has half a second: then ENet repeats the host's first message. A guest who is dropped earlier would never hear of it.
void Socket::MakeRoom() {
    std::span peers(_host->peers, _host->peerCount);
    if (std::ranges::any_of(peers, [](ENetPeer& p) { return p.state == ENET_PEER_STATE_DISCONNECTED; }))
        return;
    for (ENetPeer& peer : peers)
        if (peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT && peer.earliestTimeout != 0)
            enet_peer_reset(&peer);
}

// ENet reads a few hundred datagrams at a time. If these are junk, the datagrams of guests may still wait behind them.
static bool HasMore(const ENetHost& host) {
    enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
    return enet_socket_wait(host.socket, &condition, 0) == 0 && condition == ENET_SOCKET_WAIT_RECEIVE;
}

void Socket::Receive(Inbox& inbox) {
    MakeRoom();
    auto end = std::chrono::steady_clock::now() + ReceiveTime;
    auto hasRoom = [&] { return inbox.bytes.size() < MaxReceived && inbox.events.size() < MaxEvents; };
    ENetEvent event;
    do {
        while (hasRoom() && enet_host_service(_host, &event, 0) > 0) Take(event, inbox);
    } while (hasRoom() && HasMore(*_host) && std::chrono::steady_clock::now() < end);
}

void Socket::Take(const ENetEvent& event, Inbox& inbox) {
    auto number = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(event.peer->data));
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
        // ENet holds back unreliable packets when round trips vary. Here they vary with the frames, so nothing is held back.
        enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                     ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
        enet_peer_timeout(event.peer, 0, MinTimeout, MaxTimeout);
        number = _nextPeer++;
        event.peer->data = reinterpret_cast<void*>(static_cast<uintptr_t>(number));
        _peers[number] = event.peer;
        inbox.events.push_back({Inbox::Opened, number});
    } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        _peers.erase(number);
        event.peer->data = nullptr;
        inbox.events.push_back({Inbox::Closed, number});
    } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
        const ENetPacket& packet = *event.packet;
        inbox.events.push_back({Inbox::Received, number, inbox.bytes.size(), packet.dataLength});
        inbox.bytes.insert(inbox.bytes.end(), packet.data, packet.data + packet.dataLength);
        enet_packet_destroy(event.packet);
    }
}

_ENetPeer* Socket::Find(uint32_t peer) const {
    auto found = _peers.find(peer);
    return found == _peers.end() ? nullptr : found->second;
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
    ENetPeer* peer = Find(to);
    if (!peer) return;
    _peers.erase(to);
    peer->data = nullptr;
    enet_peer_disconnect_now(peer, 0);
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
