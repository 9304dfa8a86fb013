#pragma once
#include "engine/net/Calls.h"

class Item;
class Player;

// The rules that say who may send a request to the host: the second column of the table in Server.cpp. A rule compiles
// only for requests that have what the rule checks. The host's own client may act for every player.
namespace From {
bool IsPlayer(Connection sender, const Ref<Player>& player);
bool IsHolder(Connection sender, const Item* item);
bool IsLastHolder(Connection sender, const Item* item);
bool IsSimulator(Connection sender, const Item* item);
bool IsKiller(Connection sender, const Item* creature);
bool IsDriver(Connection sender);
bool HasId(Connection sender, uint64_t playerId);

template<class... Args>
concept NamePlayer = (std::same_as<Args, Ref<Player>> || ...);
template<class... Args>
concept NameItem = (std::convertible_to<Args, Ref<Item>> || ...);
template<class... Args>
concept NamePeer = (std::same_as<Args, Connection> || ...);

// When a request names several players, the last one acts; the others are affected by it.
template<class First, class... Rest>
const Ref<Player>& ActingPlayer(const First& first, const Rest&... rest) {
    if constexpr (NamePlayer<Rest...>)
        return ActingPlayer(rest...);
    else
        return first;
}

// When a request names several items, the first one is used.
template<class First, class... Rest> Ref<Item> UsedItem(const First& first, const Rest&... rest) {
    if constexpr (std::convertible_to<First, Ref<Item>>)
        return first;
    else
        return UsedItem(rest...);
}

struct PlayerRule {
    template<class... Args>
    requires NamePlayer<Args...>
    bool operator()(const NetComponent&, Connection sender, const Args&... args) const {
        return IsPlayer(sender, ActingPlayer(args...));
    }
};
struct PlayerIdRule {
    bool operator()(const NetComponent&, Connection sender, std::same_as<uint64_t> auto playerId,
                    const auto&...) const {
        return HasId(sender, playerId);
    }
};
struct HostRule {
    bool operator()(const NetComponent&, Connection sender, const auto&...) const { return sender.IsHost(); }
};
// The request of an item's own class is about that item, whatever its arguments name.
template<bool (*IsAllowed)(Connection, const Item*)> struct ItemRule {
    template<class Called, class... Args>
    requires std::derived_from<Called, Item> || NameItem<Args...>
    bool operator()(const Called& called, Connection sender, const Args&... args) const {
        if constexpr (std::derived_from<Called, Item>)
            return IsAllowed(sender, &called);
        else
            return IsAllowed(sender, UsedItem(args...));
    }
};
struct DriverRule {
    bool operator()(const NetComponent&, Connection sender, const auto&...) const { return IsDriver(sender); }
};
struct PeerRule {
    template<class... Args>
    requires NamePeer<Args...>
    bool operator()(const NetComponent&, Connection sender, const Args&... args) const {
        return std::get<const Connection&>(std::tie(args...)) == sender;
    }
};

inline constexpr PlayerRule ThePlayer;
inline constexpr PlayerIdRule PlayerWithId;
inline constexpr HostRule TheHost;             // through the host's own client
inline constexpr ItemRule<IsHolder> ItsHolder; // the holder of the item
// The item's holder, or the last one if nobody holds the item any more. When the host takes an item out of a guest's
// hands, the guest's reports of how it moves are still on their way.
inline constexpr ItemRule<IsLastHolder> ItsLastHolder;
inline constexpr ItemRule<IsSimulator> ItsSimulator;
inline constexpr ItemRule<IsKiller> ItsKiller;
inline constexpr DriverRule TheDriver; // the driver of the boat
inline constexpr PeerRule ThatPeer;    // the peer whose connection the request names

// The sender must pass one of the two rules.
template<class A, class B> struct Either {
    Either() = default;
    constexpr Either(A, B) {}
    template<class Called, class... Args>
    requires SenderRule<A, Called, Args...> && SenderRule<B, Called, Args...>
    bool operator()(const Called& called, Connection sender, const Args&... args) const {
        return A()(called, sender, args...) || B()(called, sender, args...);
    }
};

// The sender must be the player that the request names; if it names none, the other rule decides.
template<class Other> struct ThePlayerElse {
    ThePlayerElse() = default;
    constexpr ThePlayerElse(Other) {}
    template<class Called, class... Args>
    requires SenderRule<PlayerRule, Called, Args...> && SenderRule<Other, Called, Args...>
    bool operator()(const Called& called, Connection sender, const Args&... args) const {
        const Ref<Player>& player = ActingPlayer(args...);
        return player.Untyped() ? IsPlayer(sender, player) : Other()(called, sender, args...);
    }
};
} // namespace From
