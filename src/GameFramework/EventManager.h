#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/Value.h"
#include <any>
#include <map>
#include <typeindex>

namespace GameFramework {

ENUM(GameEvent, AddGolds, AddGems, AddLevel, AddVip, SaveGame, UserNameEvent, UpdateGolds, UpdateGems,
     UpdateMapLevel, PlayerMove, PlayerMoveEnd, PlayerDeath, PlayerRevive, GrabBtnClick, PushPullMove,
     PushPullEnd, RotateStart, RotateMove, RotateEnd, LookMove, LookMoveEnd, ExtractionPointActivate,
     PlayerFarAwaySpawnPoint, PlayerNearSpawnPoint, CurrencyChanged, LevelGenerationComplete,
     ExtractionPointCompleted, RoundTimeChanged, RoundTimeUp, WarningTimeReached, SpectatePlayerChanged,
     LoginSuccess, HeadIconChanged, UserNameChanged, UserSignatureChanged, UserChatUpdated, StartMatch,
     AimStateChanged, Grabed, MasterSwitched, TeamMapChanged, TeamDisbanded, TeamMemberJoined, TeamMemberLeft,
     TeamMemberReadyChanged, TeamLeaderChanged, TeamSelfKicked, PartyPresenceChanged, FollowPresenceChanged,
     TeamInfoChanged, RecruitmentPublished, NeedUpdateTeamInfo, ApplicationPause, BlacklistChanged,
     ScrollMove, ScrollMoveEnd, CustomLayoutChanged, TouchToGrabChanged, ItemRepaired, ChatSystemInitialized,
     EquipmentChanged, GrenadeRemainingTimeChanged, PickupListUpdated, SendMarkerMsg)

// Events between classes that don't know each other. A listener must take exactly the type that the event is sent with:
//     EventManager::AddListener<int>(GameEvent::AddGolds, this, &Purse::OnAddGolds);
//     EventManager::TriggerEvent(GameEvent::AddGolds, 5);
class EventManager {
public:
    template<class T, class Owner, class Method>
    static void AddListener(GameEvent eventName, Owner* owner, Method listener) {
        std::any& all = (*_events)[{eventName, typeid(T)}];
        if (!all.has_value()) all = Listeners<T>();
        auto& listeners = std::any_cast<Listeners<T>&>(all);
        std::erase_if(listeners, [](const Listener<T>& known) { return !known.call.HasListeners(); });
        listeners.push_back({owner, listener, {}});
        listeners.back().call.Add(owner, listener);
    }
    template<class T, class Owner, class Method>
    static void RemoveListener(GameEvent eventName, Owner* owner, Method listener) {
        Listeners<T>* listeners = Find<T>(eventName);
        if (!listeners) return;
        // A listener that was added twice is still called once.
        for (size_t i = listeners->size(); i-- > 0;) {
            const Method* method = std::any_cast<Method>(&(*listeners)[i].method);
            if ((*listeners)[i].owner != owner || !method || *method != listener) continue;
            listeners->erase(listeners->begin() + static_cast<ptrdiff_t>(i));
            return;
        }
    }
    template<class T> static void TriggerEvent(GameEvent eventName, T parameter) {
        const Listeners<T>* listeners = Find<T>(eventName);
        if (!listeners) return;
        for (const Listener<T>& listener : Listeners<T>(*listeners)) // listeners may remove each other
            listener.call(parameter);
    }
    static void ClearAllEvents() { _events->clear(); }

private:
    template<class T> struct Listener {
        const Tracked* owner;
        std::any method;
        Event<T> call;
    };
    template<class T> using Listeners = std::vector<Listener<T>>;
    using Events = std::map<std::pair<GameEvent, std::type_index>, std::any>;
    static inline Static<Events> _events;

    template<class T> static Listeners<T>* Find(GameEvent eventName) {
        auto found = _events->find({eventName, typeid(T)});
        return found == _events->end() ? nullptr : std::any_cast<Listeners<T>>(&found->second);
    }
};

} // namespace GameFramework
