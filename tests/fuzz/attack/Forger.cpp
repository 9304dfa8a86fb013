#include "combat/WeaponInfo.h"
#include "core/Appearance.h"
#include "core/ConnectionManager.h"
#include "core/RigidbodySync.h"
#include "core/Server.h"
#include "engine/math/Random.h"
#include "engine/net/Half.h"
#include "engine/scene/Scene.h"
#include "fuzz/attack/Intruders.h"
#include "fuzz/attack/Peer.h"
#include "items/Item.h"
#include "player/Player.h"

static Random dice(3);

template<class T> static void Forge(T& value);

template<class T> static void Forge(Ref<T>& value) {
    if constexpr (std::derived_from<T, Component>) {
        auto all = Scenes::FindAll<T>();
        if (!all.empty() && !dice.Chance(0.1f)) value = all[dice.Next() % all.size()];
    } else if constexpr (std::same_as<T, Object>) {
        Ref<NetComponent> part;
        Forge(part);
        if (part) value = &part->object;
    }
}
template<class T> static void Forge(std::vector<T>& list) {
    list.resize(dice.Next() % 30);
    for (T& item : list) Forge(item);
}

template<class T> static void Forge(std::optional<T>& value) {
    if (dice.Chance(0.5f)) Forge(value.emplace());
}

// Usually a possible number, sometimes an impossible one.
static float AnyNumber() {
    static constexpr float unusual[] = {0, -1, 1e-30f, 1e9f, 3e38f, -3e38f};
    return dice.Chance(0.8f) ? dice.Float(-30, 30) : unusual[dice.Next() % std::size(unusual)];
}

template<class T> static void Forge(T& value) {
    if constexpr (requires { value.Wire(); })
        std::apply([](auto&... members) { (Forge(members), ...); }, value.Wire());
    else if constexpr (std::same_as<T, bool>)
        value = dice.Chance(0.5f);
    else if constexpr (std::is_enum_v<T>)
        value = static_cast<T>(dice.Next() % 4);
    else if constexpr (std::integral<T>)
        value = static_cast<T>(dice.Chance(0.8f) ? dice.Next() % 20 : dice.Next());
    else if constexpr (std::same_as<T, std::string>)
        value.assign(dice.Next() % 3000, '<');
    else if constexpr (std::same_as<T, Vec3>)
        value = {AnyNumber(), AnyNumber(), AnyNumber()};
    else if constexpr (std::same_as<T, Vec2>)
        value = {AnyNumber(), AnyNumber()};
    else if constexpr (std::same_as<T, Connection>)
        value = {dice.Next() % 5};
    else if constexpr (std::same_as<T, float> || std::same_as<T, Half>)
        value = T(AnyNumber());
}

template<class... Args> static void Send(const ServerCall<Args...>& call) {
    std::tuple<Args...> values;
    std::apply([&](auto&... value) { (Forge(value), ..., call(value...)); }, values);
}

static void SendAll(Server& s) {
    auto send = [](const auto&... calls) { ((dice.Chance(0.5f) ? Send(calls) : void()), ...); };
    send(s.SpawnPlayer, s.ResurrectPlayer, s.RespawnPlayer, s.TeleportPlayer, s.SetItemHolder,
         s.HandOverItemSimulation, s.UpdateItemPosRot, s.SetSyncedSimulator, s.UpdateHeldToolPosRot,
         s.UpdatePlayerPosRot, s.SelectInvSlot, s.PutItemInInventory, s.RemoveItemFromInventory,
         s.DropAllItems, s.PlayImpactSound, s.HitCreature, s.AddProjectile, s.AddProjectiles, s.ReloadWeapon,
         s.BuyItem, s.UnlockPocket, s.BuyBait, s.TakeItemFromNpc, s.ChangeBait, s.PlaceBet, s.Punch,
         s.HitPlayer, s.SetItemSkin, s.SetBoatSkin, s.SetItemMultiplier, s.ClientSpokeToNpc,
         s.SendChatMessage, s.SetDriver, s.SendBoatInput, s.SetIsAfk);
}

void Forge(uint16_t port) {
    Peer peer(port);
    while (true) {
        peer.Join();
        while (peer.IsPlaying()) {
            if (Server::Instance) SendAll(**Server::Instance);
            peer.Frame();
        }
    }
}
