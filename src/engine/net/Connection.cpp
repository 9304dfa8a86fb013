#include "engine/net/Connection.h"
#include "engine/net/NetSession.h"

bool Connection::IsActive() const {
    NetSession& session = NetSession::Get();
    if (session.host.IsRunning()) return session.host.Has(*this);
    return session.clientState == NetState::Started &&
           (IsHost() || *this == session.client.LocalConnection());
}

std::string Connection::Address() const { return NetSession::Get().host.Address(*this); }
