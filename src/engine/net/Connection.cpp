#include "engine/net/Connection.h"
#include "engine/net/Session.h"

bool Connection::IsActive() const {
    Session& session = Session::Get();
    if (session.host.IsRunning()) return session.host.Has(*this);
    return session.clientState == NetState::Started &&
           (IsHost() || *this == session.client.LocalConnection());
}

std::string Connection::Address() const { return Session::Get().host.Address(*this); }
