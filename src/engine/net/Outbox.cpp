#include "engine/net/Outbox.h"
#include "engine/net/NetSession.h"
#include "engine/net/Socket.h"

static constexpr size_t PacketSize = 1 << 16; // one that is this full needn't wait for the end of the frame
static constexpr size_t SizeBytes = 2;        // before each message of a datagram

void Outbox::Add(const MessageWriter& message, bool reliable) {
    size_t size = message.Size() + SizeBytes;
    if (reliable || !_socket || size > Socket::DatagramSize) {
        _reliable.Sized(message);
        if (_socket && _reliable.Size() >= PacketSize) SendPacket(_reliable, true);
    } else {
        if (_datagram.Size() + size > Socket::DatagramSize) SendPacket(_datagram, false);
        _datagram.Sized(message);
    }
}

void Outbox::Release() {
    _reliable.Append(_held);
    _held.Clear();
}

void Outbox::Send() {
    if (!_socket) return;
    SendPacket(_reliable, true);
    SendPacket(_datagram, false);
}

void Outbox::SendPacket(MessageWriter& packet, bool reliable) {
    if (packet.Size() == 0) return;
    NetSession::Get().sentBytes += packet.Size();
    _socket->Send(_peer, packet.Data(), reliable);
    packet.Clear();
}

void Outbox::Take(std::vector<uint8_t>& packet) {
    packet.assign(_reliable.Data().begin(), _reliable.Data().end());
    _reliable.Clear();
}
