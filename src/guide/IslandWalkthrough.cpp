#include "guide/IslandWalkthrough.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/GameInfo.h"
#include "core/OnlineIslandManager.h"
#include "creatures/bosses/BossManager.h"
#include "engine/physics/Physics.h"
#include "guide/EndGameInteractable.h"
#include "guide/EndGameManager.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"
#include "quests/NPC.h"
#include "quests/NPCManager.h"
#include "world/IslandManager.h"
#include "world/MainLava.h"
#include "world/SpawnManager.h"
#include "world/WaterManager.h"

static constexpr float BoatRoom = 2, BoatDraught = 1.5f; // metres around it that it needs
static constexpr float LastStretch = 15;
static constexpr float OutOfWaters = 300; // from an island; beyond is open sea

// Each island has one quest that brings the bait for its boss, but for the fourth, and one for the boss's trophy, which
// opens the way onwards.
struct Task {
    const NPC* npc = nullptr;
    const NPCQuest* quest = nullptr;
    int index = 0;
    bool IsRewardShown() const { return quest && NPCManager::GetShowingQuest(*npc) == quest; }
};

static Task FindTask(std::initializer_list<QuestType> types) {
    for (const Ref<NPC>& npc : *NPCManager::Npcs)
        for (size_t i = 0; i < npc->Quests().size(); i++)
            if (std::find(types.begin(), types.end(), npc->Quests()[i]->Type()) != types.end())
                return {npc, npc->Quests()[i], static_cast<int>(i)};
    return {};
}

template<class Test> static Item* Nearest(const Test& isWanted) {
    Item* nearest = nullptr;
    float least = 0;
    for (const Ref<Item>& item : *ItemManager::Items) {
        if (!item || item->IsDestroying() || !isWanted(*item)) continue;
        float distance = Distance(item->object.Position(), Player::LocalPlayer->Position());
        if (nearest && distance >= least) continue;
        nearest = item;
        least = distance;
    }
    return nearest;
}

static bool IsDone(int island) {
    if (island == 0) return *BoatManager::Boat && (*BoatManager::Boat)->BoatUnlocked();
    if (island == IslandWalkthrough::Islands - 1) return NPCManager::FinalBossKilled();
    return island + 1 < OnlineIslandManager::MaxIslandUnlocked();
}

static bool Has(const Player& player, const Item& item) {
    return item.Holder() == &player || player.Inventory()->HasItemInInventory(&item);
}

static bool OwnsBait(const Player& player, const NPCQuest* quest) {
    int bait = quest ? GameInfo::GetIndexOfBait(quest->BaitToReceive()) : 0;
    return bait > 0 && player.Inventory()->GetOwnedBaitAmount(bait) > 0;
}

static void Point(Objective& objective, std::string_view label, const Component* at) {
    objective.label = label;
    objective.target = at ? &at->object : nullptr;
}

// Neither land nor shallows nor a jetty lie in between; at the place itself they may.
static bool LiesOpen(const Boat& boat, Vec3 place) {
    Vec3 from = boat.VisualBoat()->Position();
    from.y = place.y = WaterManager::WaterHeight() + BoatRoom - BoatDraught;
    float distance = std::clamp(Distance(from, place) - LastStretch, 0.0f, OutOfWaters);
    return !Physics::SphereCast(from, BoatRoom, place - from, distance, GameInfo::Instance->LevelLayer,
                                Triggers::Ignore);
}

// Where to steer for: the first of these marks that lies open, from the goal backwards.
template<class Marks> static Vec3 NextMark(const Boat& boat, Vec3 goal, Marks mark, Marks end) {
    Vec3 next = goal;
    for (; !LiesOpen(boat, next) && mark != end; ++mark) next = *mark;
    return next;
}

static void SailOn(Objective& objective, const Boat& boat) {
    const std::vector<Vec3>& fairway = IslandManager::GetIslandInfo(objective.island).Fairway();
    Vec3 goal = IslandManager::GetIslandInfo(objective.island + 1).MainQuestNpcPosition();
    objective.leadsOn = true;
    objective.place = NextMark(boat, goal, fairway.rbegin(), fairway.rend());
    objective.label = objective.place == goal ? "TargetNextIsland" : "TargetFairway";
}

// Who steers can't talk to anybody ashore before he has moored.
static void SailHome(Objective& objective, const Boat& boat) {
    const std::vector<Vec3>& fairway = IslandManager::GetIslandInfo(objective.island).Fairway();
    objective.label = "TargetJetty";
    objective.target = nullptr;
    objective.place = NextMark(boat, SpawnManager::BoatSpawnPos, fairway.begin(), fairway.end());
}

static void GoOn(Objective& objective) {
    if (EndGameManager::HasFinishedGame()) return;
    const Boat* boat = *BoatManager::Boat;
    if (objective.island == IslandWalkthrough::Islands - 1) {
        if (EndGameInteractable::Instance) Point(objective, "TargetBoat", *EndGameInteractable::Instance);
        return;
    }
    if (!boat) return;
    if (boat->LocalPlayerOnBoat()) {
        SailOn(objective, *boat);
    } else {
        objective.label = "TargetBoat";
        objective.target = boat->VisualBoat();
    }
}

static Objective FindOnFoot() {
    const Player& player = **Player::LocalPlayer;
    Objective found{.island = OnlineIslandManager::CurIsland()};
    bool isFourth = found.island == 3, isLast = found.island == IslandWalkthrough::Islands - 1;
    Task bait = FindTask({QuestType::GiveBait});
    Task trophy = FindTask({QuestType::UnlockBoat, QuestType::UnlockIsland, QuestType::FinalBoss});

    if (IsDone(found.island)) {
        found.step = 5;
        GoOn(found);
        return found;
    }
    if (trophy.IsRewardShown()) {
        found.step = isLast ? 5 : 4;
        Point(found, found.island == 0 || isLast ? "TargetKeys" : "TargetUsb", trophy.npc);
        return found;
    }
    // A dead boss still has it for a moment.
    auto isTrophy = [&](const Item& item) {
        auto* creature = item.Get<Creature>();
        bool isDeadBoss = creature && creature->IsDead() && creature->BossType() == BossType::Boss;
        return trophy.quest && (isDeadBoss || trophy.quest->HasItem(item));
    };
    if (const Item* item = Nearest(isTrophy)) {
        found.step = isLast ? 4 : 3;
        if (Has(player, *item))
            Point(found, "TargetBringTrophy", trophy.npc);
        else
            Point(found, "TargetTrophy", item);
        return found;
    }
    // The last two islands' bosses come for the body of another one.
    auto isLure = [](const Item& item) {
        auto* creature = item.Get<Creature>();
        return creature && creature->IsDead() && creature->BossType() == BossType::Mini;
    };
    const Item* lure = isFourth || isLast ? Nearest(isLure) : nullptr;
    if (const Creature* boss = *BossManager::Boss) {
        bool isMain = boss->BossType() == BossType::Boss;
        found.step = isLast && isMain ? 4 : isFourth && !isMain ? 0 : 2;
        Point(found, "TargetBoss", boss);
    } else if (lure && isLast) {
        found.step = 3;
        if (Has(player, *lure))
            Point(found, "TargetLava", *MainLava::Instance);
        else
            Point(found, "TargetWhale", lure);
    } else if (lure) {
        found.step = 1;
        Point(found, "TargetTuna", lure);
    } else if (isFourth) {
        found.step = 0;
    } else if (bait.IsRewardShown()) {
        found.step = 1;
        Point(found, "TargetBait", bait.npc);
    } else if (OwnsBait(player, bait.quest)) {
        found.step = 2;
    } else if (bait.quest) {
        found.goal = bait.quest->TotalItems();
        found.delivered = NPCManager::Progression(*bait.npc, bait.index);
        Point(found, "TargetQuest", bait.npc);
    }
    return found;
}

Objective IslandWalkthrough::Find() {
    Objective found = FindOnFoot();
    if (Boat::IsDrivingLocally() && found.target && found.target->Get<NPC>())
        SailHome(found, **BoatManager::Boat);
    return found;
}
