#include "fuzz/attack/Intruders.h"
#include "engine/math/Random.h"
#include "engine/net/HalfOpener.h"
#include "engine/net/NetSession.h"
#include "engine/net/Socket.h"
#include <arpa/inet.h>
#include <chrono>
#include <sys/socket.h>
#include <thread>

using Packet = std::vector<uint8_t>;

static constexpr uint8_t Call = 0, Join = 1;

static Packet Login() {
    MessageWriter message, packet;
    message.Byte(Join);
    message.UInt(NetSession::Get().Version());
    message.Byte(0); // scenes
    packet.Sized(message);
    return packet.Data();
}

static void Rest(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

// Sends the packet again and again, and joins again when the host disconnects it.
static void Flood(uint16_t port, const Packet& first, const Packet& packet, bool isReliable) {
    while (true) {
        auto socket = Socket::Connect("localhost", port);
        if (!socket) return; // the host has ended
        for (bool isOut = false; !isOut; Rest(1)) {
            Inbox inbox;
            socket->Receive(inbox);
            for (const Inbox::Event& event : inbox.events) {
                if (event.kind == Inbox::Opened) socket->Send(Socket::FirstPeer, first, true);
                isOut |= event.kind == Inbox::Closed;
            }
            if (isOut) break;
            socket->Send(Socket::FirstPeer, packet, isReliable);
            socket->Flush();
        }
    }
}

void SendNothings(uint16_t port) { Flood(port, Login(), Packet(1 << 20), true); }

void CallWithoutEnd(uint16_t port) {
    Packet calls;
    Random random(1);
    while (calls.size() < 50000)
        for (int byte : {7, int{Call}, random.Int(1, 128), 1, random.Int(0, 60), random.Int(0, 128), 0, 0})
            calls.push_back(static_cast<uint8_t>(byte));
    Flood(port, Login(), calls, true);
}

void CallBeforeLogin(uint16_t port) { Flood(port, {}, {5, Call, 1, 1, 0, 0}, false); }

// Half of these clients don't even answer the host's first message.
void KeepSilent(uint16_t port) {
    std::vector<std::unique_ptr<Socket>> sockets;
    while (true) {
        sockets.clear();
        for (int i = 0; i < 200; i++) sockets.push_back(Socket::Connect("localhost", port));
        for (int pass = 0; pass < 1000; pass++) {
            for (size_t i = 0; i < sockets.size(); i++) {
                Inbox inbox;
                if (i % 2 || !pass) sockets[i]->Receive(inbox);
            }
            Rest(5);
        }
    }
}

void BeginConnections(uint16_t port) {
    HalfOpener opener(port);
    while (true) {
        opener.Begin(10);
        Rest(1);
    }
}

void KeepSeats(uint16_t port) {
    std::vector<std::unique_ptr<Socket>> sockets(60);
    while (true) {
        for (auto& socket : sockets) {
            if (!socket) socket = Socket::Connect("localhost", port);
            Inbox inbox;
            if (socket) socket->Receive(inbox);
            for (const Inbox::Event& event : inbox.events) {
                if (event.kind == Inbox::Opened) socket->Send(Socket::FirstPeer, Login(), true);
                if (event.kind == Inbox::Closed) socket = nullptr;
                if (!socket) break;
            }
            if (socket) socket->Flush();
        }
        Rest(5);
    }
}

void SendJunk(uint16_t port) {
    int file = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    Random random(2);
    while (true) {
        uint32_t junk[100];
        for (uint32_t& word : junk) word = random.Next();
        for (int i = 0; i < 5; i++) {
            junk[0] = random.Next();
            sendto(file, junk, random.Next() % sizeof junk, 0, reinterpret_cast<sockaddr*>(&to), sizeof to);
        }
        Rest(1);
    }
}
