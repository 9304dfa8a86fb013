#include "quests/NPC.h"
#include "GameFramework/Chance.h"
#include "core/Server.h"
#include "economy/MoneyManager.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/net/Network.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerUI.h"
#include "quests/NPCBody.h"
#include "quests/NPCInteractable.h"
#include "quests/NPCManager.h"
#include "quests/QuestInteractable.h"

FIELDS(NPC, _id, _nameLocalized, _quests, _body, _npcInteractable, _questInteractable, _mark,
       _speakingDistance)

void NPC::OnCreate() {
    NPCManager::AddNpc(this);
    _npcInteractable->OnInteract.Add(this, [this](Player*) { ContinueDialogue(); });
}

void NPC::OnDestroy() { NPCManager::RemoveNpc(this); }

const NPCQuest* NPC::Quest(int index) const {
    bool exists = index >= 0 && index < static_cast<int>(_quests.size());
    return exists ? _quests[static_cast<size_t>(index)] : nullptr;
}

void NPC::OnFrame() {
    const NPCQuest* reward = NPCManager::GetShowingQuest(*this);
    _questInteractable->SetQuest(reward);
    _npcInteractable->object.SetActive(!reward); // first things first
    _body->HoldOut(reward);
    if (reward) _hasBeenHeard = false; // there is more to tell afterwards
    _mark->SetActive(WantsToTalk());
}

// ---- What it wants

int NPC::FindQuestFor(const Item& item) const {
    if (NPCManager::GetShowingQuest(*this) || _body->IsEating()) return -1;
    auto quest = std::find_if(_quests.begin(), _quests.end(), [&](const NPCQuest* wanted) {
        return wanted->Accepts(item) && !wanted->IsDone();
    });
    return quest == _quests.end() ? -1 : static_cast<int>(quest - _quests.begin());
}

// Only what somebody alive has brought and let go of.
void NPC::OnTriggerStay(Collider& collider) {
    if (!Network::IsServer()) return;
    Item* item = ItemManager::Get(collider);
    if (!item || !item->IsFree() || !item->IsInteractable()) return;
    if (!item->LastHolder() || item->LastHolder()->Dying()->IsDead()) return;
    if (int quest = FindQuestFor(*item); quest >= 0) EatItem(*item, static_cast<uint8_t>(quest));
}

void NPC::EatItem(Item& item, uint8_t index) {
    NPCManager& manager = **NPCManager::Instance;
    const NPCQuest& quest = *Quest(index);
    bool isSold = quest.Type() == QuestType::Money;
    if (isSold) MoneyManager::SellItem(item);
    manager.ObserverEatEffects(_id);
    item.DestroyItem(DestroyReason::NPC, _id);

    auto delivered = static_cast<uint8_t>(manager.Progression(*this, index) + 1);
    bool isAll = !isSold && delivered >= quest.TotalItems();
    ServerSpeak(index, delivered, isAll ? QuestLineType::OnCompleted : QuestLineType::ItemReceived);
    if (isAll)
        manager.SetShowingNpcQuest(*this, index);
    else if (!isSold)
        manager.SetProgression(*this, index, delivered);
}

bool NPC::CompleteQuestForGm(int index) {
    const NPCQuest* quest = Quest(index);
    if (!quest || !Network::IsServer()) return false;
    ServerSpeak(static_cast<uint8_t>(index), quest->TotalItems(), QuestLineType::OnCompleted);
    NPCManager::Instance->SetShowingNpcQuest(*this, static_cast<uint8_t>(index));
    return true;
}

// ---- Talking

void NPC::ContinueDialogue() {
    if (!Server::Instance) return;
    _isTalking = true;
    OnTalkedWithNPC();
    Server::Instance->ClientSpokeToNpc(_id);
}

// Goes through the lines of one quest after the other, and then begins anew.
void NPC::ServerOnClientSpoke() {
    auto reward = std::find(_quests.begin(), _quests.end(), NPCManager::GetShowingQuest(*this));
    if (reward != _quests.end()) {
        auto line = (*reward)->IsDone() ? QuestLineType::AlreadyCompleted : QuestLineType::HoldingItem;
        return ServerSpeak(static_cast<uint8_t>(reward - _quests.begin()), 0, line);
    }
    if (!Quest(_curQuestIndex)) _curQuestIndex = _curLineIndex = 0;
    const NPCQuest* quest = Quest(_curQuestIndex);
    if (!quest) return;

    uint8_t index = _curQuestIndex, line = _curLineIndex++;
    bool isLast = quest->IsDone() || _curLineIndex >= quest->Lines(QuestLineType::Default).size();
    if (isLast) {
        _curLineIndex = 0;
        _curQuestIndex++;
    }
    if (quest->IsDone()) return ServerSpeak(index, 0, QuestLineType::AlreadyCompleted);
    NPCManager::Instance->ObserverSpeak(_id, index, line, NPCManager::Progression(*this, index),
                                        QuestLineType::Default);
}

void NPC::ServerSpeak(uint8_t quest, uint8_t progression, QuestLineType type) {
    int count = static_cast<int>(Quest(quest)->Lines(type).size());
    auto line = static_cast<uint8_t>(count > 0 ? Chance->Int(0, count) : 0);
    if (line == _curRandomLine) line = static_cast<uint8_t>(line + 1 < count ? line + 1 : 0);
    _curRandomLine = line;
    if (type == QuestLineType::OnCompleted) {
        _curQuestIndex = static_cast<uint8_t>(quest + 1); // that is what to talk about next
        _curLineIndex = 0;
    }
    NPCManager::Instance->ObserverSpeak(_id, quest, line, progression, type);
}

bool NPC::IsHeard() const {
    const Player* player = *Player::LocalPlayer;
    return player && Distance(player->Position(), object.Position()) < _speakingDistance;
}

void NPC::SetNpcText(uint8_t index, uint8_t line, uint8_t progression, QuestLineType type) {
    bool hasAsked = std::exchange(_isTalking, false);
    const NPCQuest* quest = Quest(index);
    if (!quest || line >= quest->Lines(type).size())
        return LogError("\"{}\" has no line {} of that kind for quest {}", object.Name(), line, index);
    if (!IsHeard()) return;

    const std::vector<LocalizedString>& lines = quest->Lines(type);
    std::string text = lines[line].Text();
    if (progression > 0 && quest->TotalItems() > 1)
        text += Format("\n{}/{}", progression, quest->TotalItems());
    _npcInteractable->HideInteractionButtonsTemporarily();
    _body->Speak(text);
    if (type == QuestLineType::OnCompleted) _body->Celebrate();
    if (!hasAsked) return PlayerUI::SetNpcBubbleText(text, this);
    _hasBeenHeard = true;
    bool isLast = type != QuestLineType::Default || line + 1u >= lines.size();
    PlayerUI::SetNpcText(text, this, isLast);
}
