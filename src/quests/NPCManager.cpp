#include "quests/NPCManager.h"
#include "GameFramework/Chance.h"
#include "GameFramework/Setter.h"
#include "core/SaveManager.h"
#include "engine/core/Log.h"
#include "player/PlayerUI.h"
#include "quests/NPC.h"
#include "quests/NPCBody.h"

FIELDS(NPCManager)

static uint16_t KeyOf(int npcID, int quest) { return static_cast<uint16_t>(npcID << 8 | quest); }

void NPCManager::OnCreate() {
    Setter::SetSingleInstance(Instance, this);
    SaveSource::OnWriteWorld->Add(this, &NPCManager::WriteWorld);
}

void NPCManager::OnServerStart() {
    if (!SaveManager::CurServerSave) return;
    const ServerSaveObject& world = **SaveManager::CurServerSave;
    _grillUnlocked = world.UnlockedGrill;
    _finalBossKilled = world.FinalBossKilled;
    _helped = {world.Helped.begin(), world.Helped.end()};
    for (const SavedQuest& quest : world.Quests) {
        if (quest.Delivered > 0) _progressions.Set(KeyOf(quest.Npc, quest.Index), quest.Delivered);
        if (quest.IsRewardWaiting) _idToShowingQuestIndex.Set(quest.Npc, quest.Index);
    }
}

void NPCManager::WriteWorld(ServerSaveObject& world) {
    world.UnlockedGrill = _grillUnlocked;
    world.FinalBossKilled = _finalBossKilled;
    world.Helped.assign(_helped.begin(), _helped.end());
    world.Quests.clear();
    for (auto [key, delivered] : _progressions)
        world.Quests.push_back({static_cast<uint8_t>(key >> 8), static_cast<uint8_t>(key), delivered, false});
    for (auto [npc, quest] : _idToShowingQuestIndex) world.Quests.push_back({npc, quest, 0, true});
}

// ---- Who is here

void NPCManager::AddNpc(NPC* npc) {
    if (const NPC* other = IDToNpc(npc->ID()))
        return LogError("\"{}\" and \"{}\" are both islander {}", other->object.Name(), npc->object.Name(),
                        npc->ID());
    Npcs->push_back(npc);
}

void NPCManager::RemoveNpc(NPC* npc) { std::erase(*Npcs, npc); }

NPC* NPCManager::IDToNpc(uint8_t id) {
    auto found = std::find_if(Npcs->begin(), Npcs->end(),
                              [id](const Ref<NPC>& npc) { return npc && npc->ID() == id; });
    return found == Npcs->end() ? nullptr : found->Get();
}

// ---- Progress

uint8_t NPCManager::Progression(const NPC& npc, int quest) {
    return Instance ? Instance->_progressions.Get(KeyOf(npc.ID(), quest)) : 0;
}

const NPC* NPCManager::WhoAsksFor(const Item& item) {
    for (const Ref<NPC>& npc : *Npcs)
        for (const NPCQuest* quest : npc->Quests())
            if (!GetShowingQuest(*npc) && quest->HasItem(item) && !quest->IsDone()) return npc.Get();
    return nullptr;
}

const NPCQuest* NPCManager::GetShowingQuest(const NPC& npc) {
    if (!Instance || !Instance->_idToShowingQuestIndex.Has(npc.ID())) return nullptr;
    return npc.Quest(Instance->_idToShowingQuestIndex.Get(npc.ID()));
}

uint8_t NPCManager::RandomLine(size_t count) {
    int last = static_cast<int>(count), line = last > 0 ? Chance->Int(0, last) : 0;
    if (line == _curRandomLine) line++;
    _curRandomLine = static_cast<uint8_t>(line < last ? line : 0);
    return _curRandomLine;
}

void NPCManager::SetProgression(const NPC& npc, uint8_t quest, uint8_t delivered) {
    _progressions.Set(KeyOf(npc.ID(), quest), delivered);
}

void NPCManager::SetShowingNpcQuest(const NPC& npc, uint8_t quest) {
    _progressions.Remove(KeyOf(npc.ID(), quest));
    _idToShowingQuestIndex.Set(npc.ID(), quest);
}

void NPCManager::ResetItemHeld(const NPC& npc) {
    _idToShowingQuestIndex.Remove(npc.ID());
    _helped.insert(npc.ID());
}

bool NPCManager::HasHelped(const NPC& npc) const { return _helped.contains(npc.ID()); }

void NPCManager::UnlockGrill() {
    if (Instance && Instance->IsServer()) Instance->_grillUnlocked = true;
}

void NPCManager::SetFinalBossKilled() {
    if (Instance && Instance->IsServer()) Instance->_finalBossKilled = true;
}

void NPCManager::OnGrillUnlockedChange(const bool&, const bool& next, bool asServer) {
    if (next && !asServer) OnUnlockedGrill();
}

// ---- What everybody sees and hears

void NPCManager::Speak(uint8_t npcID, uint8_t quest, uint8_t line, uint8_t progression, QuestLineType type) {
    if (NPC* npc = IDToNpc(npcID)) npc->SetNpcText(quest, line, progression, type);
}

void NPCManager::EatEffects(uint8_t npcID) {
    if (const NPC* npc = IDToNpc(npcID)) npc->Body()->Eat();
}

void NPCManager::CloseTalk(uint8_t npcID) {
    if (const NPC* npc = IDToNpc(npcID)) PlayerUI::CloseNpcDialogue(npc);
}
