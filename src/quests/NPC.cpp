#include "quests/NPC.h"
#include "core/Server.h"
#include "economy/MoneyManager.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerUI.h"
#include "quests/NPCBody.h"
#include "quests/NPCInteractable.h"
#include "quests/NPCManager.h"
#include "quests/QuestInteractable.h"

FIELDS(NPC, _id, _nameLocalized, _quests, _body, _npcInteractable, _questInteractable, _speakingDistance)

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
    _body->HoldOut(reward);
    if (reward) _hasBeenHeard = false; // there will be something new to say after the reward is taken
}

// ---- What the islander wants

bool NPC::IsHungry() const {
    if (NPCManager::GetShowingQuest(*this) || _body->IsEating()) return false;
    if (_quests.empty() || _quests.front()->Type() == QuestType::Nothing) return false;
    return !NPCManager::GrillUnlocked() ||
           std::none_of(_quests.begin(), _quests.end(),
                        [](const NPCQuest* quest) { return quest->Type() == QuestType::UnlockGrill; });
}

int NPC::FindQuestFor(const Item& item) const {
    if (!IsHungry()) return -1;
    auto quest = std::find_if(_quests.begin(), _quests.end(), [&](const NPCQuest* wanted) {
        return wanted->Accepts(item) && !wanted->IsDone();
    });
    return quest == _quests.end() ? -1 : static_cast<int>(quest - _quests.begin());
}

// The islander only takes items that a living player has brought and let go of.
void NPC::OnTriggerStay(Collider& collider) {
    if (!Network::IsServer()) return;
    Item* item = ItemManager::Get(collider);
    if (!item || !item->IsFree() || !item->IsInteractable()) return;
    if (!item->LastHolder() || item->FellFromDeadPlayer()) return;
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
    Partner = this;
    OnTalkedWithNPC();
    Server::Instance->ClientSpokeToNpc(_id);
}

// A bait can be earned again, but an islander who has helped knows the players too well to ask from the beginning.
bool NPC::IsOver(const NPCQuest& quest) const {
    if (quest.Type() != QuestType::GiveBait) return quest.IsDone();
    return NPCManager::Instance->HasHelped(*this) ||
           std::any_of(_quests.begin(), _quests.end(), [](const NPCQuest* other) { return other->IsDone(); });
}

// Goes through the lines of one quest after the other, and then begins anew. While a reward waits, only that is spoken of.
void NPC::ServerOnClientSpoke() {
    if (_quests.empty()) return;
    const NPCQuest* reward = NPCManager::GetShowingQuest(*this);
    auto type = QuestLineType::HoldingItem;
    if (reward) {
        if (Quest(_curQuestIndex) != reward || _curLineIndex >= reward->Lines(type).size())
            ServerSpeakNextOf(*reward);
    } else {
        auto typeNow = [this] {
            return IsOver(*Quest(_curQuestIndex)) ? QuestLineType::AlreadyCompleted : QuestLineType::Default;
        };
        if (_curLineIndex >= Quest(_curQuestIndex)->Lines(typeNow()).size()) {
            _curLineIndex = 0;
            _curQuestIndex = static_cast<uint8_t>((_curQuestIndex + 1u) % _quests.size());
        }
        type = typeNow();
    }
    NPCManager::Instance->ObserverSpeak(_id, _curQuestIndex, _curLineIndex++,
                                        NPCManager::Progression(*this, _curQuestIndex), type);
}

void NPC::ServerSpeakNextOf(const NPCQuest& quest) {
    auto found = std::find(_quests.begin(), _quests.end(), &quest);
    _curQuestIndex = static_cast<uint8_t>(found - _quests.begin());
    _curLineIndex = 0;
}

void NPC::ServerSpeak(uint8_t quest, uint8_t progression, QuestLineType type) {
    NPCManager& manager = **NPCManager::Instance;
    manager.ObserverSpeak(_id, quest, manager.RandomLine(Quest(quest)->Lines(type).size()), progression,
                          type);
}

bool NPC::IsHeard() const {
    const Player* player = *Player::LocalPlayer;
    return player && Distance(player->Position(), object.Position()) < _speakingDistance;
}

void NPC::SetNpcText(uint8_t index, uint8_t line, uint8_t progression, QuestLineType type) {
    _npcInteractable->HideInteractionButtonsTemporarily();
    if (!IsHeard()) return;
    bool isRemark = type == QuestLineType::ItemReceived || type == QuestLineType::OnCompleted;
    // Whoever makes a quest reads what is wrong with it where the line should stand.
    auto complain = [&](const std::string& problem) {
        if (!isRemark) PlayerUI::SetNpcText(problem, this, true);
    };
    if (index >= _quests.size()) return complain("Quest index out of range : (");
    const NPCQuest* quest = Quest(index);
    if (!quest) return complain(Format("No quest at index {0} : (", index));
    const std::vector<LocalizedString>& lines = quest->Lines(type);
    if (line >= lines.size()) {
        LogError("index >= line.length: {0}, lineIndex: {1}", quest->Name(), line);
        return complain("index >= line.length : ( let dev know pls");
    }
    std::string text = lines[line].Text();
    if (text.empty()) {
        LogError("line at index was empty: {0}, lineIndex: {1}", quest->Name(), line);
        return complain("line at index was empty : ( let dev know pls");
    }

    bool isOpen = type != QuestLineType::HoldingItem && type != QuestLineType::AlreadyCompleted;
    if (isOpen && quest->TotalItems() > 1) text += Format("\n{}/{}", progression, quest->TotalItems());
    _body->Speak();
    if (isRemark) return PlayerUI::SetNpcBubbleText(text, this);
    _hasBeenHeard = true;
    PlayerUI::SetNpcText(text, this, line + 1u >= lines.size());
}
