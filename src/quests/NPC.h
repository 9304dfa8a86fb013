#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "quests/NPCQuest.h"

class NPCBody;
class NPCInteractable;
class QuestInteractable;

// One of the people who live on the islands: data/People. Players drop or throw what the islander asks for in front of
// him, and take the reward from his hand. The host counts the items and chooses what is said; everybody near hears it.
class NPC : public Component {
    COMPONENT(NPC, Component)
public:
    uint8_t ID() const { return _id; } // unique on all islands
    const std::string& Name() const { return _nameLocalized.Text(); }
    const std::vector<NPCQuest*>& Quests() const { return _quests; }
    const NPCQuest* Quest(int index) const; // none if there is no such quest
    const Ref<NPCBody>& Body() const { return _body; }

    // ---- What the islander wants
    // The first quest that accepts the item now; -1 if there is none.
    int FindQuestFor(const Item& item) const;
    bool CanAcceptItem(const Item* item) const { return item && FindQuestFor(*item) >= 0; }
    // The islander has a reward, or something to say that this peer's player hasn't heard.
    bool WantsToTalk() const { return !_hasBeenHeard; }

    // ---- Talking
    // this peer's player has started to talk, or asked for the next line
    static inline Static<Event<>> OnTalkedWithNPC;
    // Whose talk stands on this peer's screen. Friends nearby read along.
    static inline SessionStatic<Ref<NPC>> Speaker;
    // The islander to whom this peer's player talks: the player turns the pages, and doesn't use anything else until
    // the talk is over.
    static inline SessionStatic<Ref<NPC>> Partner;
    void ContinueDialogue();
    bool IsHeard() const; // this peer's player is near enough to hear the islander
    // Shows the line that the host has chosen.
    void SetNpcText(uint8_t quest, uint8_t line, uint8_t progression, QuestLineType type);

    // ---- Host only
    void ServerOnClientSpoke();
    // The next talk begins with the lines of this quest.
    void ServerSpeakNextOf(const NPCQuest& quest);
    // Says one of the lines of this type, chosen at random.
    void ServerSpeak(uint8_t quest, uint8_t progression, QuestLineType type);
    // For developers. Returns false if there is no such quest.
    bool CompleteQuestForGm(int quest);

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OnTriggerStay(Collider& collider) override;

private:
    bool IsHungry() const; // whether the islander accepts items at the moment
    void EatItem(Item& item, uint8_t quest);
    bool IsOver(const NPCQuest& quest) const; // it has other lines then

    uint8_t _id = 0;
    LocalizedString _nameLocalized;
    std::vector<NPCQuest*> _quests;
    Ref<NPCBody> _body;
    Ref<NPCInteractable> _npcInteractable;
    Ref<QuestInteractable> _questInteractable;
    float _speakingDistance = 8;

    bool _hasBeenHeard = false;

    // ---- Only used on the host
    uint8_t _curQuestIndex = 0, _curLineIndex = 0; // the next line
};
