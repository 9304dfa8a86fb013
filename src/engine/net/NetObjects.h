#pragma once
// The networked objects that this peer knows. For the sources of this folder only.

#include "engine/net/NetComponent.h"
#include "engine/scene/Scene.h"
#include <map>
#include <memory>
#include <unordered_map>

enum class NetSide : uint8_t { Server, Client };
enum class NetPhase : uint8_t { Off, On, Stopping };

// An object with networked components. On the host, its server and its client share it.
struct NetObject {
    uint32_t id = 0;
    uint32_t group = 0; // 0 for an object that isn't in the session, but that others refer to
    Ref<Object> object;
    std::vector<NetComponent*> parts; // null for a component that was destroyed alone
    Connection owner;
    NetPhase server = NetPhase::Off, client = NetPhase::Off;
    bool isLeaving = false; // true from the stop hooks on

    NetPhase& On(NetSide side) { return side == NetSide::Server ? server : client; }
};

// Objects that entered the session together: all networked objects in a copy of a template, or in a scene.
struct NetGroup {
    std::string source;            // the template's path, or the scene's name
    bool isPlaced = false;         // the objects belong to a scene
    std::vector<uint32_t> members; // 0 for objects that are gone
};

// The networked objects that a scene was built with.
struct PlacedScene {
    std::string name;
    Ref<Scene> scene;
    std::vector<Ref<Object>> objects;
    uint32_t group = 0;      // 0 while the objects aren't in a session
    bool isReported = false; // this peer's client has told the host of the scene
};

class NetObjects {
public:
    // All objects with networked components, parents first.
    static std::vector<Object*> In(const Object& root);
    // The same for a copy of a template, in the template's order. Null for objects that the copy has lost.
    static std::vector<Object*> OfCopy(Object& copy);

    NetObject* Find(uint32_t id) const;
    NetObject* Find(const Object& object) const;
    // The host gives an object its number when it is first spoken of.
    NetObject& Number(Object& object);
    void Remove(NetObject& object);
    // Objects inside that are still in the session stay in the world.
    void DestroyAlone(Object& object);
    // Destroys an object that has left the session. Its hooks don't run any more, because their calls would fail.
    static void Retire(Object& object);

    // All objects in the session, in the order in which they entered.
    std::vector<uint32_t> All() const;
    uint32_t NextGroup() { return ++_lastGroup; }

    // Runs the hooks of one side. After a client's start hooks, values report how they differ from the initial ones.
    void Start(uint32_t id, NetSide side);
    void Stop(uint32_t id, NetSide side);
    // Forgets a component that is destroyed while its object stays.
    void Drop(NetComponent& part);

    void WriteGroups(MessageWriter& message, const std::vector<uint32_t>& numbers) const;
    // Makes missing objects and fills in all values. Returns the members, whose start hooks haven't run yet.
    std::vector<uint32_t> ReadGroups(MessageReader& message);
    void ReadCall(MessageReader& message, NetSide side, Connection sender);
    void ReadValue(MessageReader& message);
    void ForgetChanges(uint32_t group);

    void Place(Scene& scene);
    void ForgetGoneScenes();
    // Ends the session: destroys spawned objects and makes placed objects ready for the next session.
    void Clear();

    std::map<uint32_t, NetGroup> groups; // in the order in which the groups entered
    std::vector<PlacedScene> placed;
    bool isReportingInitial = false;

private:
    NetObject& Add(Object& object, uint32_t id);
    template<class Call> void ForEachPart(uint32_t id, const char* hook, Call call);
    static void CallStop(NetComponent& part, NetSide side);
    void WriteMember(MessageWriter& message, uint32_t id) const;
    uint32_t ReadGroup(MessageReader& message);
    const NetObject* FirstStaying(const NetGroup& group) const;
    std::vector<Object*> EnterPlaced(const std::string& scene, uint32_t group);

    std::unordered_map<uint32_t, std::unique_ptr<NetObject>> _objects;
    uint32_t _lastId = 0, _lastGroup = 0; // never used again, so a late message reaches no new object
};
