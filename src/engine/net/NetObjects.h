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
    uint32_t group = 0; // 0 as long as others only refer to it
    Ref<Object> object;
    std::vector<NetComponent*> parts; // none for one that was destroyed alone
    Connection owner;
    NetPhase server = NetPhase::Off, client = NetPhase::Off;
    bool isLeaving = false; // from its stop hooks on

    NetPhase& On(NetSide side) { return side == NetSide::Server ? server : client; }
};

// What entered the session together: a copy of a template with all networked objects in it, or those of a scene.
struct NetGroup {
    std::string source;            // the template's path, or the scene's name
    bool isPlaced = false;         // by the scene
    std::vector<uint32_t> members; // 0 for those that are gone
};

// The networked objects that a scene was built with.
struct PlacedScene {
    std::string name;
    Ref<Scene> scene;
    std::vector<Ref<Object>> objects;
    uint32_t group = 0;      // while they are in a session
    bool isReported = false; // by this peer's client to the host
};

class NetObjects {
public:
    // Those that carry networked components, parents first.
    static std::vector<Object*> In(const Object& root);
    // The same of a copy, in the order in which its template has them; none for those that it has no longer.
    static std::vector<Object*> OfCopy(Object& copy);

    NetObject* Find(uint32_t id) const;
    NetObject* Find(const Object& object) const;
    // The host gives an object its number when it is first spoken of.
    NetObject& Number(Object& object);
    void Remove(NetObject& object);
    // What is in it and still in the session lives on without it.
    void DestroyAlone(Object& object);

    // Those in the session, in the order in which they entered it.
    std::vector<uint32_t> All() const;
    uint32_t NextGroup() { return ++_lastGroup; }

    // Runs the hooks of one side. A client's start ends with what the values report.
    void Start(uint32_t id, NetSide side);
    void Stop(uint32_t id, NetSide side);
    // One component is destroyed, its object stays.
    void Drop(NetComponent& part);

    void WriteGroups(MessageWriter& message, const std::vector<uint32_t>& numbers) const;
    // Makes what isn't here yet, fills in all values and returns the members, still to be started.
    std::vector<uint32_t> ReadGroups(MessageReader& message);
    void ReadCall(MessageReader& message, NetSide side, Connection sender);
    void ReadValue(MessageReader& message);
    void ForgetChanges(uint32_t group);

    void Place(Scene& scene);
    void ForgetGoneScenes();
    // The session is over: destroys what was spawned, makes what was placed ready for the next one.
    void Clear();

    std::map<uint32_t, NetGroup> groups; // in the order in which they entered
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
    uint32_t _lastId = 0, _lastGroup = 0; // never used again, so that nothing late meets something new
};
