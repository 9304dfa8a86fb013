#include "NetWorlds.h"
#include "engine/net/Socket.h"
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct NetTest : testing::Test {
    Game client, host;

    void Frames(int count = 5) {
        for (int i = 0; i < count; i++) {
            host.Frame();
            client.Frame();
        }
    }
    void HostAndJoin() {
        host.Host();
        client.Join();
        Frames();
        host.TakeStory();
        client.TakeStory();
    }
};
} // namespace

TEST_F(NetTest, TheHostsClientGetsEverythingInItsTurn) {
    host.Host();
    Crab* crab = Crab::Make("a");
    crab->onServerStart = [&] { crab->hp = 9; };
    Network::Spawn(&crab->object);
    crab->Say("hello");
    crab->hp = 8;
    crab->onHealth = [&](int present) { crab->hp = std::max(present, 5); }; // a rule may change the change
    crab->hp = 3;
    EXPECT_THAT(host.TakeStory(), ElementsAre("a server start", "a server hp 10>9", "a server hp 9>8",
                                              "a server hp 8>3", "a server hp 3>5"));
    host.Frame();
    EXPECT_THAT(host.TakeStory(), ElementsAre("a client start", "a initial hp 10>9", "a says hello"));
    host.Frame();
    EXPECT_THAT(host.TakeStory(), ElementsAre("a client hp 9>5"));
    Network::Despawn(&crab->object);
    EXPECT_TRUE(crab->IsStopping());
    crab->Say("goodbye"); // too late
    Ref<Crab> ref = crab;
    host.Frame();
    EXPECT_THAT(host.TakeStory(), ElementsAre("a server stop", "a client stop"));
    EXPECT_FALSE(ref);
}

TEST_F(NetTest, AJoinerFindsEverythingInPlace) {
    host.Host();
    Crab *a = Crab::Spawn("a"), *b = Crab::Spawn("b");
    a->mate = b;
    b->mate = a;
    b->hp = 0;
    a->bag.Set(2, b);
    a->bag.Set(7, nullptr);
    for (int count : {4, 5, 6}) a->counts.Add(count);
    a->object.SetParent(b->object.Find("Claw"), false); // now something early hangs on something late
    a->object.SetLocalPose({1, 2, 3}, Quat::Euler(0, 90, 0));
    host.Frame();

    client.Join();
    Frames();
    EXPECT_THAT(client.TakeStory(),
                ElementsAre("a client start", "a initial mate b", "a initial bag Added 2 nobody>b",
                            "a initial bag Added 7 nobody>nobody", "a initial count Added 0 0>4",
                            "a initial count Added 1 0>5", "a initial count Added 2 0>6", "b client start",
                            "b initial hp 10>0", "b initial mate a"));
    Crab *here = Crab::Find("a"), *other = Crab::Find("b");
    EXPECT_EQ(other->object.Find("Claw"), here->object.Parent());
    EXPECT_EQ(here->object.LocalPosition(), Vec3(1, 2, 3));
    EXPECT_LT(Angle(here->object.LocalRotation(), Quat::Euler(0, 90, 0)), 0.01f);
    EXPECT_EQ(here->mate->mate, here);

    host.world.MakeCurrent();
    a->bag.Remove(2);
    a->counts.Remove(0);
    a->bag.Set(7, a);
    Frames(2);
    EXPECT_THAT(client.TakeStory(),
                ElementsAre("a client bag Removed 2 b>nobody", "a client bag Changed 7 nobody>a",
                            "a client count Changed 0 4>5", "a client count Changed 1 5>6",
                            "a client count Removed 2 6>0"));
}

TEST_F(NetTest, CallsReachThoseTheyAreFor) {
    HostAndJoin();
    Connection guest = Network::LocalConnection();
    host.world.MakeCurrent();
    Crab* crab = Crab::Spawn("a", guest);
    Frames(2);
    host.TakeStory();
    client.TakeStory();

    Crab* remote = Crab::Find("a");
    EXPECT_TRUE(remote->IsOwner());
    remote->Ask(4, remote);
    remote->Ask.Unreliable(8, nullptr);
    Frames(2);
    EXPECT_THAT(host.TakeStory(),
                testing::UnorderedElementsAre("a is asked 4 about a by 2", "a is asked 8 about nobody by 2"));
    EXPECT_THAT(client.TakeStory(), testing::UnorderedElementsAre("a hears 5", "a hears 9"));

    host.world.MakeCurrent();
    EXPECT_FALSE(crab->IsOwner());
    crab->Ask(1, nullptr);
    crab->Hide();
    Network::SetOwner(&crab->object, {});
    crab->Hide();
    crab->Say("all");
    Frames(2);
    EXPECT_THAT(host.TakeStory(), ElementsAre("a is asked 1 about nobody by 1", "a says all", "a hears 2"));
    EXPECT_THAT(client.TakeStory(), ElementsAre("a hides", "a says all"));
}

TEST_F(NetTest, WhatCannotBeSentIsSaid) {
    HostAndJoin();
    LogCapture log;
    Crab::Make("loose")->Ask(1, nullptr);
    EXPECT_TRUE(log.Contains("Crab, call 0: the client is not active, so nothing was sent"));
    host.world.MakeCurrent();
    Crab::Spawn("a");
    Frames(2);
    client.TakeStory();
    Crab* remote = Crab::Find("a");
    remote->Say("me too");
    remote->hp = 1;
    EXPECT_EQ(remote->hp, 10);
    EXPECT_TRUE(log.Contains("Crab, call 1: the server is not active, so nothing was sent"));
    EXPECT_TRUE(log.Contains("Crab, value 0: only the host may write it"));
    Frames(2);
    EXPECT_THAT(client.TakeStory(), IsEmpty());
}

TEST_F(NetTest, ReferencesFindWhatComesLaterAndLoseWhatGoes) {
    HostAndJoin();
    host.world.MakeCurrent();
    Crab *a = Crab::Make("a"), *b = Crab::Make("b");
    a->mate = b;
    Network::Spawn(&a->object);
    Frames(2);
    Crab* remote = Crab::Find("a");
    EXPECT_FALSE(remote->mate);
    host.world.MakeCurrent();
    Network::Spawn(&b->object);
    Frames(2);
    EXPECT_EQ(remote->mate, Crab::Find("b"));

    // A reference in flight to something that has just gone arrives as none.
    remote->Ask(1, remote->mate);
    host.world.MakeCurrent();
    Destroy(&b->object);
    Frames(2);
    EXPECT_FALSE(remote->mate);
    EXPECT_THAT(host.TakeStory(), testing::Contains("a is asked 1 about nobody by 2"));
}

TEST_F(NetTest, WhatALostClientOwnedGoesWithIt) {
    host.Host();
    Crab* rock = Crab::Spawn("rock");
    Network::OnConnection().Add(rock, [](Connection guest, bool joins) {
        Game::Tell(Format("{} {}", guest.id, joins ? "joins" : "goes"));
        if (joins) Crab::Spawn(Format("guest{}", guest.id), guest);
    });
    Game other;
    for (Game* guest : {&other, &client}) {
        guest->Join();
        for (int i = 0; i < 5; i++) {
            host.Frame();
            other.Frame();
            client.Frame();
        }
    }
    EXPECT_THAT(other.TakeStory(),
                ElementsAre("rock client start", "guest2 client start", "guest3 client start"));
    EXPECT_TRUE(Crab::Find("guest2")->IsOwner());
    // On this client something else hangs on what will go. That stays.
    client.world.MakeCurrent();
    Crab::Find("rock")->object.SetParent(&Crab::Find("guest2")->object);
    host.TakeStory();
    client.TakeStory();

    other.world.MakeCurrent();
    Network::StopClient();
    Frames();
    EXPECT_THAT(host.TakeStory(), ElementsAre("guest2 server stop", "2 goes", "guest2 client stop"));
    EXPECT_THAT(client.TakeStory(), ElementsAre("guest2 client stop"));
    EXPECT_TRUE(Crab::Find("rock"));
    EXPECT_FALSE(Crab::Find("guest2"));
}

TEST_F(NetTest, LeavingFromWithinLeavesNothingBehind) {
    static SessionStatic<int> money;
    for (int round = 0; round < 10; round++) {
        HostAndJoin();
        host.world.MakeCurrent();
        *money = 5;
        Crab *a = Crab::Spawn("a"), *b = Crab::Spawn("b");
        Frames(2);
        host.TakeStory();
        client.TakeStory();

        // The menu that opens when a session ends leaves the session, too.
        a->onClientStop = [] {
            Network::StopServer();
            Network::StopClient();
        };
        a->onServerStop = [] { Network::StopServer(); };
        host.world.MakeCurrent();
        bool hasEnded = false;
        Network::OnSessionEnd().Add(b, [&] {
            hasEnded = true;
            EXPECT_EQ(*money, 0);
        });
        Network::StopClient();
        EXPECT_TRUE(hasEnded);
        EXPECT_EQ(Network::ServerState(), NetState::Stopped);
        EXPECT_THAT(host.TakeStory(),
                    ElementsAre("a client stop", "b client stop", "a server stop", "b server stop"));
        Frames(2);
        EXPECT_THAT(client.TakeStory(), ElementsAre("a client stop", "b client stop"));
        EXPECT_EQ(Network::ClientState(), NetState::Stopped);
        for (Game* game : {&host, &client}) {
            game->world.MakeCurrent();
            EXPECT_THAT(Scenes::FindAll<Crab>(true), IsEmpty());
        }
    }
}

TEST_F(NetTest, NothingStartsWhereItCannot) {
    LogCapture log;
    host.Host();
    client.world.MakeCurrent();
    EXPECT_FALSE(Network::StartServer(Game::Port()));
    EXPECT_EQ(Network::ServerState(), NetState::Stopped);
    EXPECT_TRUE(log.Contains("is taken"));
    EXPECT_FALSE(Network::StartClient("nowhere", Game::Port()));
    EXPECT_EQ(Network::ClientState(), NetState::Stopped);

    host.world.MakeCurrent();
    Network::SetAuthenticator([](Connection guest) { return guest.Address().starts_with("128."); });
    client.Join();
    Frames();
    EXPECT_EQ(Network::ClientState(), NetState::Stopped);
    host.world.MakeCurrent();
    EXPECT_EQ(Network::Connections().size(), 1);
}

TEST_F(NetTest, ABadMessageCostsNoOther) {
    host.Host();
    Crab::Spawn("a");
    host.Frame();
    auto intruder = Socket::Connect("localhost", Game::Port());
    Inbox inbox;
    auto send = [&](std::vector<std::vector<uint8_t>> messages) {
        std::vector<uint8_t> packet;
        for (auto& message : messages) {
            packet.push_back(static_cast<uint8_t>(message.size()));
            packet.insert(packet.end(), message.begin(), message.end());
        }
        if (!packet.empty()) intruder->Send(Socket::FirstPeer, packet, true);
        for (int i = 0; i < 4; i++) {
            intruder->Receive(inbox);
            intruder->Flush();
            host.Frame();
        }
        return host.TakeStory();
    };
    const uint8_t call = 0, join = 1, version = 1, spawn = 4;
    const auto crab = static_cast<uint8_t>(Crab::Find("a")->NetId());
    const std::vector<uint8_t> ask = {call, crab, 1,
                                      0,    6,    0}; // number 0 of its first component, with 3 and none
    send({});
    send({{join, version, 0}});
    ASSERT_THAT(send({ask}), ElementsAre("a is asked 3 about nobody by 2"));

    struct Case {
        std::vector<uint8_t> message;
        const char* problem;
    };
    for (auto& [message, problem] : std::vector<Case>{
             {{}, "ends too early"},
             {{99}, "a choice doesn't exist"},
             {{spawn, 1}, "only the host may send this"},
             {{join, version, 0}, "a client joins twice"},
             {{call, crab, 1, 0}, "Crab, call 0: it ends too early"},
             {{call, crab, 1, 0, 6, 0, 0}, "Crab, call 0: it is longer than it should be"},
             {{call, crab, 1, 0, 255, 255, 255, 255, 255, 1, 0}, "Crab, call 0: a number is out of range"},
             {{call, crab, 1, 1, 0}, "Crab, call 1: there is no such call"}, // only the host makes that one
             {{call, crab, 1, 77}, "Crab, call 77: there is no such call"},
         }) {
        LogCapture log;
        EXPECT_THAT(send({message, ask, message}), ElementsAre("a is asked 3 about nobody by 2")) << problem;
        EXPECT_THAT(log.Text(), testing::AllOf(testing::HasSubstr(problem), testing::EndsWith("\n")));
        EXPECT_EQ(std::ranges::count(log.Text(), '\n'), 1) << log.Text();
    }
    // Things that may have gone are no mistake.
    LogCapture log;
    EXPECT_THAT(send({{call, 200, 1, 1, 0}, {call, crab, 9, 0}, {call, crab, 0, 0}}), IsEmpty());
    EXPECT_EQ(log.Text(), "");
    intruder->Send(Socket::FirstPeer, {100, 1, 2}, true); // its length lies: the rest of the packet is lost
    EXPECT_THAT(send({ask}), ElementsAre("a is asked 3 about nobody by 2"));
}

TEST_F(NetTest, PlacedObjectsArePartOfEverySession) {
    for (Game* game : {&host, &client}) {
        game->world.MakeCurrent();
        Scenes::LoadNow("Bay");
        Crab::Find("")->label = "old";
    }
    HostAndJoin();
    host.world.MakeCurrent();
    Crab::Find("old")->hp = 4;
    Frames(2);
    EXPECT_THAT(host.TakeStory(), ElementsAre("old server hp 10>4", "old client hp 10>4"));
    EXPECT_THAT(client.TakeStory(), ElementsAre("old client hp 10>4"));

    // Whoever loads the scene again finds what has changed.
    client.world.MakeCurrent();
    Scenes::Unload(Scenes::Find("Bay"));
    Frames(1);
    EXPECT_THAT(client.TakeStory(), ElementsAre("old client stop"));
    client.world.MakeCurrent();
    Scenes::LoadNow("Bay");
    Frames();
    EXPECT_THAT(client.TakeStory(), ElementsAre("old client start", "old initial hp 10>4"));

    host.world.MakeCurrent();
    Network::StopServer();
    EXPECT_EQ(Scenes::FindFirst<Crab>()->hp, 10);
    Frames(2);
    EXPECT_EQ(Scenes::FindFirst<Crab>()->hp, 10);
    client.TakeStory();
    HostAndJoin();
    host.world.MakeCurrent();
    Scenes::FindFirst<Crab>()->hp = 3;
    Frames(2);
    EXPECT_EQ(Scenes::FindFirst<Crab>()->hp, 3);
}
