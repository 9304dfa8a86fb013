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
    template<class T, class Owner, class Listener>
    static void AddListener(GameEvent eventName, Owner* owner, Listener listener) {
        std::any& event = (*_events)[{eventName, typeid(T)}];
        if (!event.has_value()) event = Event<T>();
        std::any_cast<Event<T>&>(event).Add(owner, listener);
    }
    template<class T> static void RemoveListener(GameEvent eventName, const Tracked* owner) {
        if (Event<T>* event = Find<T>(eventName)) event->Remove(owner);
    }
    template<class T> static void TriggerEvent(GameEvent eventName, T parameter) {
        if (const Event<T>* event = Find<T>(eventName)) (*event)(std::move(parameter));
    }
    static void ClearAllEvents() { _events->clear(); }

private:
    using Events = std::map<std::pair<GameEvent, std::type_index>, std::any>;
    static inline Static<Events> _events;

    template<class T> static Event<T>* Find(GameEvent eventName) {
        auto found = _events->find({eventName, typeid(T)});
        return found == _events->end() ? nullptr : std::any_cast<Event<T>>(&found->second);
    }
};

} // namespace GameFramework
