#pragma once
#include "engine/net/Connection.h"
#include "engine/scene/Component.h"

struct NetObject;
class CallBase;
class NetObjects;
class SyncBase;

// A component that exists on every peer. What it shares stands in its header, one line each:
//
//     class Creature : public Item {
//         COMPONENT(Creature, Item)
//         Sync<int> _hp{this, 9, 0, &Creature::OnHealthChange};           // number, initial value, callback
//         SyncMap<uint8_t, Ref<Item>> _loot{this, 10};                    // or SyncList<T>
//         ServerCall<int, Vec3> Hit{this, 4, From::Anyone, &Creature::HandleHit}; // client -> host, and who may send it
//         ObserverCall<int> ShowHit{this, 5, &Creature::HandleShowHit, {.skipHost = true}}; // host -> all clients
//         TargetCall<Vec3> Teleport{this, 6, &Creature::HandleTeleport};  // host -> one client
//     };
//     Hit(20, position);                                                  // calling it sends it
//     Hit.Unreliable(20, position);                                       // it may get lost
//
// Numbers of values and of calls are part of the protocol: a derived class goes on after its base.
//
// On the host, server and client share one object. Its client side gets calls and value changes through a queue like
// any other client, in the same order, never inside the call or write that caused them.
class NetComponent : public Component {
    COMPONENT(NetComponent, Component)
public:
    // Adds the numbers and types of all calls and values to the text.
    void Describe(std::string& text) const;
    // True between the start and stop hooks of the server side; of the client side.
    bool IsServer() const;
    bool IsClient() const;
    // The peer to which the object belongs; none for the host's own objects.
    Connection Owner() const;
    bool IsOwner() const; // this peer's client is the owner
    // The object is being taken out of the session.
    bool IsStopping() const;
    uint32_t NetId() const; // 0 while it isn't in a session

protected:
    // The server side starts first. Values are in place before the client start; after it each value that differs from
    // its declared initial one, and each entry of a collection, raises its client-side callback once.
    virtual void OnServerStart() {}
    virtual void OnServerStop() {}
    virtual void OnClientStart() {}
    virtual void OnClientStop() {}

    // True within a client-side callback that reports a value from the start, not a change that has just happened.
    static bool IsInitialReport();

private:
    friend class CallBase;
    friend class NetObjects;
    friend class SyncBase;
    void Unregister() override;

    NetObject* _net = nullptr;
    CallBase* _calls = nullptr; // in the order of their declaration
    SyncBase* _values = nullptr;
};

#include "engine/net/Calls.h"
#include "engine/net/Sync.h"
