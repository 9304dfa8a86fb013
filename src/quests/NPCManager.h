#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/net/NetComponent.h"
#include "quests/NPCQuest.h"

class NPC;
struct ServerSaveObject;

// How far the players have come with the islanders of all islands, the same for everybody and remembered with the world.
// Stands in the scene "Game"; the islanders themselves come and go with their islands.
class NPCManager : public NetComponent {
    COMPONENT(NPCManager, NetComponent)
public:
    static inline Static<Ref<NPCManager>> Instance;

    // ---- The islanders who are here
    static void AddNpc(NPC* npc);
    static void RemoveNpc(NPC* npc);
    static NPC* IDToNpc(uint8_t id);
    static inline Static<std::vector<Ref<NPC>>> Npcs;

    // ---- Progress, on every peer; nothing has happened outside of a session
    static bool GrillUnlocked() { return Instance && Instance->_grillUnlocked; }
    static bool FinalBossKilled() { return Instance && Instance->_finalBossKilled; }
    static inline Static<Event<>> OnUnlockedGrill; // also when a world is entered in which it is
    // How much of it has been brought.
    static uint8_t Progression(const NPC& npc, int quest);
    // Whose reward the islander holds out; none when he doesn't.
    static const NPCQuest* GetShowingQuest(const NPC& npc);

    // ---- Host only
    // Never the same number twice in a row, whoever speaks; 0 when there is but one line.
    uint8_t RandomLine(size_t count);
    void SetProgression(const NPC& npc, uint8_t quest, uint8_t delivered);
    void SetShowingNpcQuest(const NPC& npc, uint8_t quest);
    void ResetItemHeld(const NPC& npc);
    static void UnlockGrill();
    static void SetFinalBossKilled();

    // ---- Host to everyone: islander, quest, line, how much has been brought, and the occasion; who eats
    ObserverCall<uint8_t, uint8_t, uint8_t, uint8_t, QuestLineType> ObserverSpeak{this, 0,
                                                                                  &NPCManager::Speak};
    ObserverCall<uint8_t> ObserverEatEffects{this, 1, &NPCManager::EatEffects};

protected:
    void OnCreate() override;
    void OnServerStart() override;

private:
    void WriteWorld(ServerSaveObject& world);
    void OnGrillUnlockedChange(const bool& previous, const bool& next, bool asServer);
    void Speak(uint8_t npcID, uint8_t quest, uint8_t line, uint8_t progression, QuestLineType type);
    void EatEffects(uint8_t npcID);

    SyncMap<uint8_t, uint8_t> _idToShowingQuestIndex{this, 0};
    Sync<bool> _grillUnlocked{this, 1, false, &NPCManager::OnGrillUnlockedChange};
    uint8_t _curRandomLine = 255;

    Sync<bool> _finalBossKilled{this, 2};
    SyncMap<uint16_t, uint8_t> _progressions{this, 3}; // by islander and quest
};
