#include "engine/core/Log.h"
#include "engine/net/Half.h"
#include "engine/net/NetSession.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include <cstdlib>
#include <filesystem>
#include <fstream>

static void Demand(bool holds) {
    if (!holds) std::abort();
}

namespace {
struct Shot {
    Ref<NetComponent> weapon;
    SyncChange kind = SyncChange::Added;
    std::string effect;
    auto Wire() { return std::tie(weapon, kind, effect); }
};

// Accepts all types of messages, and checks what handlers rely on.
class Target : public NetComponent {
    COMPONENT(Target, NetComponent)
public:
    Sync<int> number{this, 0, 1, &Target::OnNumber};
    Sync<Ref<Target>> friendly{this, 1, nullptr, &Target::OnFriend};
    SyncMap<uint8_t, Ref<Target>> bag{this, 2, &Target::OnBag};
    SyncList<std::string> words{this, 3};
    ServerCall<Vec3, Quat, Half, Ref<Object>> Move{this, 0, From::Anyone, &Target::HandleMove};
    ServerCall<std::optional<Shot>, std::optional<std::vector<Quat>>> Shoot{this, 1, From::Anyone,
                                                                            &Target::HandleShoot};
    ObserverCall<std::vector<float>, Connection, uint64_t> Show{this, 2, &Target::HandleShow};

private:
    void OnNumber(int previous, int present, bool) { Demand(previous != present); }
    void OnFriend(Ref<Target>, Ref<Target> present, bool) {
        Demand(!present || present->number.Get() < INT32_MAX);
    }
    void OnBag(SyncChange, uint8_t, Ref<Target>, Ref<Target> present, bool) {
        Demand(!present || present->bag.Count() >= 0);
    }
    void HandleMove(Vec3 position, Quat rotation, Half speed, Ref<Object> ground) {
        Demand(position.IsFinite() && std::abs(Dot(rotation, rotation) - 1) < 0.01f &&
               std::isfinite(float(speed)));
        Demand(!ground || ground->Get<Target>());
    }
    void HandleShoot(const std::optional<Shot>& shot, const std::optional<std::vector<Quat>>&) {
        Demand(!shot || shot->kind <= SyncChange::Removed);
    }
    void HandleShow(const std::vector<float>& numbers, Connection, uint64_t) {
        for (float number : numbers) Demand(std::isfinite(number));
    }
};
} // namespace
FIELDS(Target)

// Starts a host with an object in its session. Returns what the host sends to a newcomer.
static std::vector<uint8_t> StartHost() {
    std::string folder = std::filesystem::temp_directory_path() / "message-fuzz";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/Target.object.json")
        << R"({"components": {"Target": {}}, "children": [{"name": "Part", "components": {"Target": {}}}]})";
    Assets::SetFolder(folder);
    uint16_t port = 30000;
    while (!Network::StartServer(port)) port++;
    for (int i = 0; i < 3; i++) {
        auto* target = Instantiate(Assets::Load<Template>("Target"))->Get<Target>();
        target->number = i;
        target->friendly = target;
        target->bag.Set(3, target);
        target->words.Add("word");
        Network::Spawn(&target->object, NetHost::OwnClient);
    }
    Network::StartClient("localhost", port);
    std::vector<uint8_t> welcome;
    NetSession& session = NetSession::Get();
    session.host.Receive();
    session.host.TakeForOwnClient(welcome);
    session.client.Read(welcome.data(), welcome.size());
    return welcome;
}

// A call of the host's first object. The data holds the call's number, then the arguments.
static std::vector<uint8_t> CallWith(const uint8_t* data, size_t size) {
    MessageWriter call, packet;
    WriteWire(call, NetMessage::Call);
    WriteWire(call, NetTarget{1, 1});
    call.Bytes(data, size);
    packet.Sized(call);
    return packet.Data();
}

// The first byte decides what the rest is: a packet; the number and arguments of a call; or changes to what the host
// sends to a newcomer.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    LogCapture quiet;
    static World& host = *new World; // never destroyed, because statics need it until the end
    static std::vector<uint8_t> welcome = StartHost();
    if (size == 0) return 0;
    enum Kind { Packet, Call, Changes } kind = static_cast<Kind>(*data++ % 3);
    size--;
    std::vector<uint8_t> packet = kind == Call ? CallWith(data, size) : std::vector(data, data + size);

    if (kind != Changes) {
        host.MakeCurrent();
        if (!Network::IsClient()) std::abort(); // a client's message must never end the host's session
        NetSession::Get().host.ReadFromOwnClient(packet.data(), packet.size());
        FrameLoop::Run(0.05f);
    }
    World client;
    NetSession& session = NetSession::Get();
    session.isOpen = true;
    session.clientState = NetState::Starting;
    std::vector<uint8_t> joined = welcome;
    for (size_t i = 0; kind == Changes && i + 3 <= size; i += 3)
        joined[(data[i] | data[i + 1] << 8) % joined.size()] = data[i + 2];
    session.client.Read(joined.data(), joined.size());
    if (kind != Changes) session.client.Read(packet.data(), packet.size());
    Network::StopClient();
    return 0;
}
