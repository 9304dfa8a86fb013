#include "HalfOpener.h"
#include <arpa/inet.h>
#include <enet/enet.h>
#include <sys/socket.h>
#include <unistd.h>

HalfOpener::HalfOpener(uint16_t hostPort) : _socket(socket(AF_INET, SOCK_DGRAM, 0)) {
    sockaddr_in host{
        .sin_family = AF_INET, .sin_port = htons(hostPort), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    connect(_socket, reinterpret_cast<sockaddr*>(&host), sizeof host);
}

HalfOpener::~HalfOpener() { close(_socket); }

void HalfOpener::Begin(int connections) {
    struct {
        uint16_t peer = htons(+ENET_PROTOCOL_MAXIMUM_PEER_ID | +ENET_PROTOCOL_HEADER_FLAG_SENT_TIME),
                 sentTime = 0;
        ENetProtocolConnect connect{};
    } datagram;
    ENetProtocolConnect& connect = datagram.connect;
    connect.header = {+ENET_PROTOCOL_COMMAND_CONNECT | +ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE, 0xFF,
                      htons(1)};
    connect.incomingSessionID = connect.outgoingSessionID = 0xFF;
    connect.mtu = htonl(ENET_PROTOCOL_MAXIMUM_MTU);
    connect.windowSize = htonl(ENET_PROTOCOL_MAXIMUM_WINDOW_SIZE);
    connect.channelCount = htonl(2);
    for (int i = 0; i < connections; i++) {
        connect.connectID = ++_lastId;
        send(_socket, &datagram, sizeof datagram, MSG_DONTWAIT);
    }
}
