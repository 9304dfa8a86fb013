#pragma once
// What the network keeps for each running game. For the sources of this folder only.

#include "engine/core/World.h"
#include "engine/net/NetClient.h"
#include "engine/net/NetClock.h"
#include "engine/net/NetHost.h"
#include "engine/net/NetObjects.h"
#include "engine/net/NetVersion.h"
#include "engine/net/Network.h"
#include <set>

struct NetSession {
    static NetSession& Get();

    // The message under construction.
    MessageWriter& Begin(NetMessage kind) {
        message.Clear();
        WriteWire(message, kind);
        return message;
    }
    // Hands the messages of a packet to `read`, until that returns false. Returns false after a bad message and leaves the
    // later messages in the packet. Each bad message costs an exception.
    template<class Read> bool ReadMessages(MessageReader& packet, Read read) {
        try {
            while (packet.Left() > 0) {
                MessageReader message = packet.Sized();
                if (!read(message)) break;
            }
            return true;
        } catch (const std::exception& problem) {
            Tell(std::string("A message was dropped: ") + problem.what());
            return false;
        }
    }
    // Logs each problem once a session, because one bad message is often followed by many.
    void Tell(const std::string& problem);

    template<class... Args> void Raise(const Event<Args...>& event, std::type_identity_t<Args>... args) {
        RunGuarded(nullptr, "a network event", [&] { event(args...); });
    }

    // Peers with different ones don't play together.
    uint64_t Version() const { return NetVersion() ^ dataVersion; }

    void SetClientState(NetState state) {
        clientState = state;
        Raise(onClientState, state);
    }

    NetState serverState = NetState::Stopped, clientState = NetState::Stopped;
    bool isOpen = false;         // from the first start to the end of both sides
    bool isEnding = false;       // one side is stopping, or the session's statics are being reset
    bool stopServerNext = false; // the server stops as soon as the client has stopped
    NetObjects objects;
    NetHost host;
    NetClient client;
    NetClock clock;

    Event<NetState> onClientState;
    Event<Connection, bool> onConnection;
    Event<> onTick, onAfterTick;
    std::function<bool(Connection)> mayJoin;

    uint64_t dataVersion = 0;
    uint16_t port = 0;
    MessageWriter message;
    uint64_t sentBytes = 0, refusedCalls = 0;
    std::set<std::string> told;
};
