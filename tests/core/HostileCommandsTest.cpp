#include "combat/Explosive.h"
#include "combat/Melee.h"
#include "combat/ProjectileManager.h"
#include "combat/Weapon.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "creatures/AttackingFish.h"
#include "creatures/Creature.h"
#include "engine/core/Log.h"
#include "engine/net/Half.h"
#include "fishing/FishingRod.h"
#include "items/ItemTest.h"
#include "items/Radio.h"
#include "player/DeadPlayer.h"
#include "player/PlayerDying.h"
#include "player/PlayerVitals.h"
#include <set>

static constexpr float Nan = std::numeric_limits<float>::quiet_NaN();
static constexpr float Infinite = std::numeric_limits<float>::infinity(), Far = 1e30f;
static constexpr Connection HostsClient{1}, Nobody{77};

namespace {
// What a guest can name in a command: the players, the item that the host holds, an item on the ground, and a creature.
struct Known {
    Ref<Player> host, own;
    Ref<Item> held, lying;
    Ref<Creature> creature;
};
struct HostileCommand {
    const char* name;
    void (*send)(Server& server, const Known& known);
};
} // namespace

static void Hit(Server& server, const Ref<Player>& player, int damage, const Ref<Player>& attacker) {
    server.HitPlayer(player, damage, {}, {}, DamageType::Penetration, attacker);
}

static Ref<FishingRod> RodOf(const Known& known) { return known.held->Get<FishingRod>(); }

// Any program on the device can join and send any command.
static const HostileCommand commands[] = {
    {"a second player", [](Server& s, const Known&) { s.SpawnPlayer({}, 1, {}); }},
    {"a player as the host", [](Server& s, const Known& k) { s.SpawnPlayer({}, k.host->SteamID(), {}); }},

    {"teleport another",
     [](Server& s, const Known& k) {
         s.TeleportPlayer(k.host, {1, 2, 3}, 4);
     }},
    {"teleport none",
     [](Server& s, const Known&) {
         s.TeleportPlayer({}, {1, 2, 3}, 4);
     }},
    {"teleport nowhere",
     [](Server& s, const Known& k) {
         s.TeleportPlayer(k.own, {Nan, 0, 0}, Infinite);
     }},
    {"move another",
     [](Server& s, const Known& k) {
         s.UpdatePlayerPosRot(k.host, {9, 9, 9}, {}, false, true, 1);
     }},
    {"move none",
     [](Server& s, const Known&) {
         s.UpdatePlayerPosRot({}, {9, 9, 9}, {}, true, true, 1);
     }},
    {"move nowhere",
     [](Server& s, const Known& k) {
         s.UpdatePlayerPosRot(k.own, {0, Infinite, 0}, {Nan, 0}, false, false, 1);
     }},
    {"move far away",
     [](Server& s, const Known& k) {
         s.UpdatePlayerPosRot(k.own, {Far, 0, Far}, {}, false, true, 1);
     }},
    {"crouch another", [](Server& s, const Known& k) { s.UpdatePlayerCrouching(k.host, true); }},
    {"crouch none", [](Server& s, const Known&) { s.UpdatePlayerCrouching({}, true); }},
    {"another is away", [](Server& s, const Known& k) { s.SetIsAfk(k.host, true, false); }},
    {"none is away", [](Server& s, const Known&) { s.SetIsAfk({}, true, true); }},
    {"another has learnt it", [](Server& s, const Known& k) { s.SendFinishedTutorial(k.host); }},
    {"none has learnt it", [](Server& s, const Known&) { s.SendFinishedTutorial({}); }},

    {"revive the living", [](Server& s, const Known& k) { s.ResurrectPlayer(k.host, {}); }},
    {"send another to the beginning", [](Server& s, const Known& k) { s.RespawnPlayer(k.host, {}, {}); }},
    {"respawn alive", [](Server& s, const Known& k) { s.RespawnPlayer(k.own, {}, {}); }},
    {"slap nobody", [](Server& s, const Known&) { s.UpdateDeadPlayerResurrectPercent({}, 1); }},
    {"hurt another like a shark", [](Server& s, const Known& k) { Hit(s, k.host, 10, {}); }},
    {"hurt in another's name", [](Server& s, const Known& k) { Hit(s, k.own, 10, k.host); }},
    {"hurt by less than nothing", [](Server& s, const Known& k) { Hit(s, k.host, -10, k.own); }},
    {"hurt without end", [](Server& s, const Known& k) { Hit(s, k.host, 1 << 30, k.own); }},
    {"hurt nobody", [](Server& s, const Known& k) { Hit(s, {}, 10, k.own); }},

    {"eat what lives", [](Server& s, const Known& k) { s.FinishEatingCreature(k.creature, k.own); }},
    {"eat for another", [](Server& s, const Known& k) { s.ToggleEatCreature(k.host, true); }},
    {"eat nothing", [](Server& s, const Known& k) { s.FinishEatingCreature({}, k.own); }},
    {"hit a creature in another's name",
     [](Server& s, const Known& k) { s.HitCreature(k.creature, k.host, 1, {}, {}); }},
    {"heal a creature", [](Server& s, const Known& k) { s.HitCreature(k.creature, k.own, -1, {}, {}); }},
    {"hit no creature", [](Server& s, const Known& k) { s.HitCreature({}, k.own, 1, {}, {}); }},
    {"make what one hasn't killed precious",
     [](Server& s, const Known& k) { s.SetItemMultiplier(k.creature, 40); }},
    {"make a thing precious", [](Server& s, const Known& k) { s.SetItemMultiplier(k.lying, 40); }},
    {"shoot as another",
     [](Server& s, const Known& k) {
         s.AddProjectile(k.host, {}, 0, 0, {}, {1, 0, 0});
     }},
    {"shoot for nobody",
     [](Server& s, const Known&) {
         s.AddProjectile({}, {}, 0, 0, {}, {1, 0, 0});
     }},
    {"shoot with what never was",
     [](Server& s, const Known& k) {
         s.AddProjectile(k.own, WeaponInfo{.ProjectileType = 200, .ShootVFX = "\n<b>"}, ~0u, ~0u, {},
                         {1, 0, 0});
     }},
    {"shoot from nowhere",
     [](Server& s, const Known& k) {
         s.AddProjectile(k.own, {}, 0, 0, {Nan, Far, 0}, {Far, 0, 0});
     }},
    {"shoot without end",
     [](Server& s, const Known& k) {
         s.AddProjectiles(k.own, {}, 0, 0, {}, std::vector<Vec3>(5000, Vec3{0, 0, 1}));
     }},
    {"end another's shot", [](Server& s, const Known&) { s.ProjectileHitDynamic(HostsClient, 0); }},
    {"blow up nothing", [](Server& s, const Known& k) { s.ActivateExplosive({}, 0, true, true, k.own); }},
    {"tune nothing", [](Server& s, const Known&) { s.SetRadioFrequency({}, 98); }},
    {"swing nothing", [](Server& s, const Known&) { s.MeleeAttack({}, {}, false, {}); }},
    {"load nothing", [](Server& s, const Known&) { s.ReloadWeapon({}); }},

    {"punch for nobody", [](Server& s, const Known&) { s.Punch({}, {}, true, {}); }},
    {"swing nothing", [](Server& s, const Known&) { s.UpdateHeldToolPosRot({}, {}, {}); }},
    {"look at nothing", [](Server& s, const Known&) { s.InspectTool({}); }},

    {"take from another", [](Server& s, const Known& k) { s.SetItemHolder(k.held, k.own, {}); }},
    {"let another drop it", [](Server& s, const Known& k) { s.SetItemHolder(k.held, {}, {}); }},
    {"give to another", [](Server& s, const Known& k) { s.SetItemHolder(k.lying, k.host, k.held); }},
    {"take nothing", [](Server& s, const Known& k) { s.SetItemHolder({}, k.own, k.held); }},
    {"select for another", [](Server& s, const Known& k) { s.SelectInvSlot(k.host, 3); }},
    {"select no slot", [](Server& s, const Known& k) { s.SelectInvSlot(k.own, 1000000); }},
    {"put away for another", [](Server& s, const Known& k) { s.PutItemInInventory(k.host, k.lying, 2); }},
    {"put away another's", [](Server& s, const Known& k) { s.PutItemInInventory(k.own, k.held, 0); }},
    {"put away where no slot is",
     [](Server& s, const Known& k) { s.PutItemInInventory(k.own, k.lying, 200); }},
    {"put away nothing", [](Server& s, const Known& k) { s.PutItemInInventory(k.own, {}, 0); }},
    {"strip another", [](Server& s, const Known& k) { s.RemoveItemFromInventory(k.host, k.held); }},
    {"strip another as oneself", [](Server& s, const Known& k) { s.RemoveItemFromInventory(k.own, k.held); }},
    {"empty another's pockets", [](Server& s, const Known& k) { s.DropAllItems(k.host, {}, {}); }},
    {"empty pockets far away", [](Server& s, const Known& k) { s.DropAllItems(k.own, {Far, 0, 0}, {}); }},

    {"take an islander's gift for another", [](Server& s, const Known& k) { s.TakeItemFromNpc(k.host, 3); }},
    {"take a gift from nobody", [](Server& s, const Known& k) { s.TakeItemFromNpc(k.own, 255); }},
    {"talk to nobody", [](Server& s, const Known&) { s.ClientSpokeToNpc(255); }},

    {"swing another's rod", [](Server& s, const Known& k) { s.UpdateRodPullBack(RodOf(k), 1, true); }},
    {"cast another's bait",
     [](Server& s, const Known& k) { s.UpdateBaitPosAndLineLength(RodOf(k), {9, 9, 9}, 1 << 30, 1); }},
    {"let another's catch go", [](Server& s, const Known& k) { s.ReleaseItemFromBait(RodOf(k)); }},
    {"use no rod", [](Server& s, const Known&) { s.ReleaseItemFromBait({}); }},
    {"choose another's bait", [](Server& s, const Known& k) { s.ChangeBait(k.host, 0); }},
    {"choose a bait that one hasn't", [](Server& s, const Known& k) { s.ChangeBait(k.own, 1); }},
    {"choose no bait there is", [](Server& s, const Known& k) { s.ChangeBait(k.own, 200); }},

    {"put another to the wheel", [](Server& s, const Known& k) { s.SetDriver(k.host); }},
    {"end a story that goes on", [](Server& s, const Known&) { s.SendFinishGame(); }},
    {"drive what one doesn't steer", [](Server& s, const Known&) { s.SendBoatInput(Nan, Infinite); }},
    {"paint the boat as nobody can", [](Server& s, const Known&) { s.SetBoatSkin(250); }},

    {"buy for another", [](Server& s, const Known& k) { s.BuyItem(1, k.host, k.held, {}, {}, false); }},
    {"get a present", [](Server& s, const Known& k) { s.BuyItem(1, k.own, {}, {}, {}, true); }},
    {"buy far from all shops", [](Server& s, const Known& k) { s.BuyBait(k.own, 1, 1); }},
    {"buy for nobody", [](Server& s, const Known&) { s.UnlockPocket({}, 1); }},
    {"bet where no table is", [](Server& s, const Known&) { s.PlaceBet(200); }},
    {"sharpen nothing", [](Server& s, const Known&) { s.BuySharpnessUpgrade({}); }},

    {"simulate what another holds",
     [](Server& s, const Known& k) { s.SetSyncedSimulator(k.held, k.own->Owner()); }},
    {"let nobody simulate", [](Server& s, const Known& k) { s.SetSyncedSimulator(k.lying, Nobody); }},
    {"simulate nothing", [](Server& s, const Known& k) { s.SetSyncedSimulator({}, k.own->Owner()); }},
    {"give back what one never had", [](Server& s, const Known& k) { s.HandOverItemSimulation(k.held); }},
    {"move what the host simulates",
     [](Server& s, const Known& k) { s.UpdateItemPosRot(k.lying, k.own->Owner(), {{1, 50, 1}}); }},
    {"move it as the host",
     [](Server& s, const Known& k) { s.UpdateItemPosRot(k.lying, HostsClient, {{1, 50, 1}}); }},
    {"move it far away",
     [](Server& s, const Known& k) { s.UpdateItemPosRot(k.lying, k.own->Owner(), {{Far, Far, Far}}); }},

    {"cook what the host simulates", [](Server& s, const Known& k) { s.GrillItemInLava(k.lying); }},
    {"cook nothing", [](Server& s, const Known&) { s.GrillItemInLava({}); }},
    {"paint another's thing", [](Server& s, const Known& k) { s.SetItemSkin(k.held, 3); }},
    {"paint what nobody has", [](Server& s, const Known& k) { s.SetItemSkin(k.lying, 200); }},
    {"make nothing sound", [](Server& s, const Known&) { s.PlayImpactSound({}, 255); }},
    {"make another's thing sound", [](Server& s, const Known& k) { s.PlayImpactSound(k.held, 255); }},
};

static std::string Rounded(Vec3 place) { return Format("{0:F1} {1:F1} {2:F1}", place.x, place.y, place.z); }

// Everything that commands may change, as the host has it.
static std::string DescribeWorld(const Item& held, const Item& lying, const Creature& creature) {
    SaveManager::SaveServer(true);
    ServerSaveObject world = **SaveManager::CurServerSave;
    world.LastSave = 0;
    world.Playtime = 0;
    std::string text = WriteJson(world);
    for (const Ref<Player>& player : *PlayerManager::Players)
        text += Format("\n{} at {}{}{}, slot {}, bait {}", player->SteamID(), Rounded(player->Position()),
                       player->IsCrouching() ? " crouching" : "", player->IsAfk() ? " away" : "",
                       player->Inventory()->SyncedCurSlot(), player->Inventory()->CurBait());
    for (const Item* item : {&held, &lying})
        text += Format("\n{} of {}, moved by {}, cooked {}, skin {}", item->GetName(),
                       item->Holder() ? item->Holder()->SteamID() : 0,
                       item->RigidbodySync()->SyncedSimulator().id, item->Cookness(), item->CurSkin());
    for (const Item* item : std::initializer_list<const Item*>{&lying, &creature})
        text += Format("\n{} counts {}", item->GetName(), item->KillScoreMultiplier());
    return text + Format("\n{} life, at {}", creature.Hp(), Rounded(lying.object.Position()));
}

using HostileCommands = ItemTest;

TEST_F(HostileCommands, ChangeNothing) {
    host.Enter();
    ASSERT_TRUE(SaveManager::CreateServer("world", false, false, Difficulty::Hard));
    uint32_t held = Place("castrod", {0, Floor + 0.5f, 1}), lying = Place("bottle", {4, Floor + 0.5f, 4}),
             creature = Spawn("tuna", {-6, Floor + 0.5f, 6});
    Find(host, creature)->RigidbodySync()->Freeze(true, true);
    Take(host, held);
    host.Run(1);
    auto describe = [&] {
        return DescribeWorld(*Find(host, held), *Find(host, lying), *Find(host, creature)->Get<Creature>());
    };
    std::string before = describe();
    for (const HostileCommand& command : commands) {
        Known known{
            {}, &Me(guest), Find(guest, held), Find(guest, lying), Find(guest, creature)->Get<Creature>()};
        known.host = PlayerManager::OtherPlayers->front();
        command.send(**Server::Instance, known);
        guest.Run(0.2f);
        std::string after = describe();
        EXPECT_EQ(after, before) << command.name;
        before = after;
    }
}

// ---- A guest that uses what it may

TEST_F(HostileCommands, CannotInventBites) {
    uint32_t bottle = Place("bottle", {0, Floor + 0.5f, 2});
    Connection self = Me(guest).Owner();
    Server::Instance->SetSyncedSimulator(Find(guest, bottle), self);
    Hit(**Server::Instance, PlayerManager::OtherPlayers->front(), 30, {});
    host.Run(0.5f);
    EXPECT_EQ(Find(host, bottle)->RigidbodySync()->SyncedSimulator(), self);
    EXPECT_EQ(Me(host).Vitals()->Health(), 100);

    // A guest that simulates a fish may report what the fish does, but not more than a fish can do.
    uint32_t fish = Spawn("piranha", {0, Floor + 0.5f, 2.5f});
    host.Run(0.1f);
    guest.Enter();
    Server::Instance->SetSyncedSimulator(Find(guest, fish), self);
    ASSERT_TRUE(host.Until([&] { return Find(host, fish)->RigidbodySync()->SyncedSimulator() == self; }));
    guest.Enter();
    Ref<Player> victim = PlayerManager::OtherPlayers->front();
    Hit(**Server::Instance, victim, 99, {});
    host.Run(0.1f);
    int health = Me(host).Vitals()->Health();
    EXPECT_GT(health, 80);
    guest.Enter();
    Hit(**Server::Instance, victim, Find(guest, fish)->Get<AttackingFish>()->OnHitDamage(), {});
    host.Run(0.1f);
    EXPECT_LT(Me(host).Vitals()->Health(), health);
}

TEST_F(HostileCommands, CannotReachFarOrTakeEverything) {
    uint32_t far = Place("bottle", {0, Floor + 0.5f, 25});
    Item* thing = Find(guest, far);
    Server::Instance->SetItemHolder(thing, &Me(guest), nullptr);
    host.Run(0.3f);
    EXPECT_EQ(HolderOf(host, far), 0);

    Connection self = Me(guest).Owner();
    Server::Instance->SetSyncedSimulator(thing, self);
    host.Run(0.2f);
    guest.Enter();
    Server::Instance->UpdateItemPosRot(thing, self, {.position = {90000, 0, 0}, .number = 1u << 30});
    host.Run(0.5f);
    EXPECT_LT(Find(host, far)->object.Position().Length(), 100);
    guest.Enter(); // within the reach of a shot, but nothing flies so fast
    Server::Instance->UpdateItemPosRot(thing, self, {.position = {0, 9, 200}, .number = (1u << 30) + 1});
    host.Run(0.1f);
    EXPECT_LT(Find(host, far)->object.Position().z, 100);

    host.Enter();
    for (int i = 0; i < 50; i++)
        Spawn("bottle", {static_cast<float>(i % 10), Floor + 0.5f, 5.0f + static_cast<float>(i) / 10});
    host.Run(0.5f);
    guest.Enter();
    for (const Ref<Item>& item : *ItemManager::Items) Server::Instance->SetSyncedSimulator(item, self);
    host.Run(0.2f);
    auto isTaken = [self](const Item* item) { return item->RigidbodySync()->SyncedSimulator() == self; };
    EXPECT_LE(std::ranges::count_if(*ItemManager::Items, isTaken), 30);
}

TEST_F(HostileCommands, GoNoFasterThanPlayersUnlessTheHostMovesThem) {
    uint32_t bottle = Place("bottle", Near), id = Me(guest).Owner().id;
    Take(guest, bottle);
    auto seenAt = [&] {
        host.Run(0.5f);
        return InHandOf(host, id)->Holder()->Position().x;
    };
    auto jumpTo = [&](float x) {
        Me(guest).LocalTeleport({x, Floor + 1, 0}, 0, true);
        return seenAt();
    };
    EXPECT_NEAR(jumpTo(80), 80, 1); // an explosion, perhaps
    EXPECT_NEAR(jumpTo(9000), 80, 1);
    host.Run(8);
    EXPECT_NEAR(jumpTo(180), 180, 1) << "somebody whose messages didn't arrive for a while";
    EXPECT_NEAR(jumpTo(9000), 180, 1);
    Find(guest, bottle)->Drop(true);
    host.Run(0.5f);
    EXPECT_NEAR(Find(host, bottle)->object.Position().x, 180, 9);

    Find(host, bottle)->SetSyncedHolder(PlayerManager::OtherPlayers->front(), true);
    Server::Instance->TeleportPlayer(PlayerManager::OtherPlayers->front(), {9000, Floor + 1, 0}, 0);
    EXPECT_NEAR(seenAt(), 9000, 1);
}

// The things of the dead fall where their bodies are.
TEST_F(HostileCommands, CarryNobodyOff) {
    Me(host).Vitals()->TakeDamage(1000, {}, true);
    host.Run(1);
    uint32_t body = Me(host).Dying()->DeadPlayer()->NetId();
    Vec3 fell = Find(host, body)->object.Position();
    Take(guest, body);
    host.Run(0.5f);
    Connection carrier = Me(guest).Owner();
    EXPECT_EQ(HolderOf(host, body), carrier.id);
    guest.Enter();
    Server::Instance->UpdateItemPosRot(Find(guest, body), carrier,
                                       {.position = {200, Floor + 1, 0}, .number = 1u << 30});
    host.Run(0.1f);
    EXPECT_LT(Distance(Find(host, body)->object.Position(), fell), 10);
}

TEST_F(HostileCommands, ShootOnlyAsTheGunDoes) {
    uint32_t gun = Place("pistol", Near);
    Take(guest, gun);
    host.Run(0.5f);
    std::vector<int> landed;
    host.Enter();
    ProjectileManager::OnLanded->Add(&**ProjectileManager::Instance,
                                     [&](uint8_t type, Vec3) { landed.push_back(type); });
    auto shoot = [&](Vec3 velocity) {
        Player& shooter = Me(guest);
        WeaponInfo forged{Find(guest, gun)->Get<Weapon>(), 3, 999, 1e9f, 0, "\n", 1e9f};
        Server::Instance->AddProjectile(&shooter, forged, 0, 0, shooter.Position() + Vec3{2, 2, 2}, velocity);
        host.Run(0.5f);
    };
    shoot({0, -0.001f, 0});
    shoot({0, -1900, 0});
    EXPECT_TRUE(landed.empty());
    shoot({0, -120, 0});
    EXPECT_EQ(landed, std::vector{0}); // the host takes the kind of projectile from the gun
}

TEST_F(HostileCommands, ShootNoFasterThanTheGunDoes) {
    uint32_t gun = Place("pistol", Near); // this gun needs 0.4 s between shots
    Take(guest, gun);
    host.Run(6);
    size_t landed = 0;
    host.Enter();
    ProjectileManager::OnLanded->Add(&**ProjectileManager::Instance, [&](uint8_t, Vec3) { landed++; });
    auto shoot = [&](int shots) {
        Player& shooter = Me(guest);
        Vec3 place = shooter.Position() + Vec3{2, 2, 2};
        for (int i = 0; i < shots; i++)
            Server::Instance->AddProjectile(&shooter, WeaponInfo{.Weapon = Find(guest, gun)->Get<Weapon>()},
                                            0, i, place, {0, -120, 0});
        host.Run(1);
        return std::exchange(landed, 0);
    };
    EXPECT_EQ(shoot(12), 12); // allowed, because nothing arrived for five seconds
    EXPECT_LT(shoot(1000), 100);
    EXPECT_LT(shoot(1000), 10);
}

// ---- Requests in another's name

// All requests that not everybody may send.
static constexpr std::tuple guarded{
    &Server::ResurrectPlayer,
    &Server::UpdateDeadPlayerResurrectPercent,
    &Server::RespawnPlayer,
    &Server::TeleportPlayer,
    &Server::SetItemHolder,
    &Server::HandOverItemSimulation,
    &Server::UpdateItemPosRot,
    &Server::SetSyncedSimulator,
    &Server::UpdateHeldToolPosRot,
    &Server::UpdatePlayerPosRot,
    &Server::UpdatePlayerCrouching,
    &Server::SelectInvSlot,
    &Server::PutItemInInventory,
    &Server::RemoveItemFromInventory,
    &Server::DropAllItems,
    &Server::PlayImpactSound,
    &Server::UpdateBaitPosAndLineLength,
    &Server::ReleaseItemFromBait,
    &Server::UpdateRodPullBack,
    &Server::HitCreature,
    &Server::AddProjectile,
    &Server::AddProjectiles,
    &Server::ProjectileHitDynamic,
    &Server::ReloadWeapon,
    &Server::BuyItem,
    &Server::UnlockPocket,
    &Server::BuyBait,
    &Server::TakeItemFromNpc,
    &Server::ChangeBait,
    &Server::UpdateRoulette,
    &Server::Punch,
    &Server::MeleeAttack,
    &Server::InspectTool,
    &Server::HitPlayer,
    &Server::ActivateExplosive,
    &Server::GrillItemInLava,
    &Server::SetItemSkin,
    &Server::SetBoatSkin,
    &Server::SetItemMultiplier,
    &Server::FinishEatingCreature,
    &Server::ToggleEatCreature,
    &Server::SetRadioFrequency,
    &Server::BuyAttachment,
    &Server::BuyBulletUpgrade,
    &Server::BuySharpnessUpgrade,
    &Server::SendChatMessage,
    &Server::SetDriver,
    &Server::SendBoatInput,
    &Server::SetIsAfk,
    &Server::BuyBoatMotor,
    &Server::BuyBoatRadar,
    &Server::SendFinishedTutorial,
};
static constexpr std::tuple open{
    &Server::SpawnPlayer,
    &Server::PlaceBet,
    &Server::ClientSpokeToNpc,
    &Server::SendFinishGame,
};

// Sets an argument to something that belongs to the host, if its type allows that.
template<class T> static void TakeFrom(Player&, T&) {}
static void TakeFrom(Player& host, uint64_t& id) { id = host.SteamID(); }
static void TakeFrom(Player& host, Connection& peer) { peer = host.Owner(); }
static void TakeFrom(Player& host, Ref<Object>& target) { target = &host.object; }
template<class T> static void TakeFrom(Player& host, Ref<T>& thing) {
    if constexpr (std::same_as<T, Player>)
        thing = &host;
    else
        for (const Ref<Item>& item : *ItemManager::Items)
            if (item->SyncedHolder() == &host && !thing) thing = item->Get<T>();
}
static int NumberOf(const CallBase& call) {
    int number = 0;
    while (CallBase::Find(**Server::Instance, static_cast<uint8_t>(number), true) != &call) number++;
    return number;
}

template<class... Args> static void SendForged(Player& host, const ServerCall<Args...>& call) {
    std::tuple<Args...> args;
    std::apply([&](auto&... arg) { (TakeFrom(host, arg), ...); }, args);
    std::apply(call, args);
}

TEST_F(HostileCommands, AreRefusedInAnothersName) {
    host.Enter();
    for (const char* kind : {"castrod", "pistol", "machete", "grenade"})
        ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), Near, Quat(), &Me(host));
    host.Run(1);
    auto send = [&](auto call) {
        host.Enter();
        uint64_t before = Network::RefusedCalls();
        guest.Enter();
        Server& hub = **Server::Instance;
        SendForged(*PlayerManager::OtherPlayers->front(), hub.*call);
        guest.Run(0.1f);
        host.Enter();
        EXPECT_EQ(Network::RefusedCalls(), before + 1) << "request " << NumberOf((*Server::Instance)->*call);
    };
    std::apply([&](auto... call) { (send(call), ...); }, guarded);

    // A new request must be added to the list above.
    host.Enter();
    std::set<const CallBase*> known;
    auto add = [&](auto... call) { (known.insert(&((*Server::Instance)->*call)), ...); };
    std::apply(add, guarded);
    std::apply(add, open);
    for (int id = 0; id <= UINT8_MAX; id++)
        if (const CallBase* call = CallBase::Find(**Server::Instance, static_cast<uint8_t>(id), true))
            EXPECT_TRUE(known.contains(call)) << "request " << id << " isn't tried";
}
