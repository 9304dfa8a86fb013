#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "quests/NPCQuest.h"

class NPCBody;
class NPCInteractable;
class QuestInteractable;

// One of the people who live on the islands: data/People. Who brings what one of them asks for, by dropping or throwing it
// before him, is paid with what he then holds out. The host counts, and chooses what is said; everybody near hears it.
class NPC : public Component {
    COMPONENT(NPC, Component)
public:
    uint8_t ID() const { return _id; } // among those of all islands
    const std::string& Name() const { return _nameLocalized.Text(); }
    const std::vector<NPCQuest*>& Quests() const { return _quests; }
    const NPCQuest* Quest(int index) const; // none when there is no such
    const Ref<NPCBody>& Body() const { return _body; }

    // ---- What it wants
    // The first quest that takes the thing now; -1 for none.
    int FindQuestFor(const Item& item) const;
    bool CanAcceptItem(const Item* item) const { return item && FindQuestFor(*item) >= 0; }
    // It has a reward to give, or something to say that this peer's player hasn't heard.
    bool WantsToTalk() const { return !_hasBeenHeard; }
    static inline Static<Ref<NPC>> Marked; // where the guide shows this peer's player to

    // ---- Talking
    static inline Static<Event<>> OnTalkedWithNPC; // this peer's player has, or has gone on
    void ContinueDialogue();
    bool IsHeard() const; // by this peer's player
    // What the host has chosen.
    void SetNpcText(uint8_t quest, uint8_t line, uint8_t progression, QuestLineType type);

    // ---- Host only
    void ServerOnClientSpoke();
    // One of those lines, by chance.
    void ServerSpeak(uint8_t quest, uint8_t progression, QuestLineType type);
    // For developers. False when there is no such quest.
    bool CompleteQuestForGm(int quest);

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OnTriggerStay(Collider& collider) override;

private:
    bool IsHungry() const; // takes anything at all now
    void EatItem(Item& item, uint8_t quest);
    bool IsOver(const NPCQuest& quest) const; // it has other lines then

    uint8_t _id = 0;
    LocalizedString _nameLocalized;
    std::vector<NPCQuest*> _quests;
    Ref<NPCBody> _body;
    Ref<NPCInteractable> _npcInteractable;
    Ref<QuestInteractable> _questInteractable;
    Ref<Object> _mark; // over its head while it wants to talk
    float _speakingDistance = 8;

    bool _hasBeenHeard = false;

    // ---- The host's
    uint8_t _curQuestIndex = 0, _curLineIndex = 0; // what it says next
};
