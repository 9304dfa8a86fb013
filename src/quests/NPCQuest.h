#pragma once
#include "engine/data/Asset.h"
#include "texts/LocalizationManager.h"

class BaitInfo;
class Item;
class Mesh;
class Template;

// What whoever takes the reward gets. Money has none to be taken: each thing is paid for at once.
ENUM(QuestType, GiveBait, Money, UnlockGrill, UnlockIsland, UnlockBoat, Nothing, FinalBoss)
// When something is said: as one talks, at each thing brought, at the last one, while the reward waits, and when there is
// nothing left to do.
ENUM(QuestLineType, Default, ItemReceived, OnCompleted, HoldingItem, AlreadyCompleted)

// What an islander asks for, what he gives for it and what he says: data/Quests/Beer.quest.json.
class NPCQuest : public Asset {
    RECORD_ASSET(NPCQuest, ".quest.json")
public:
    QuestType Type() const { return _type; }
    uint8_t TotalItems() const { return _totalItems; }
    const BaitInfo* BaitToReceive() const { return _baitToReceive; }
    uint8_t IslandToUnlock() const { return _islandToUnlock; } // the first one that stays closed
    const std::vector<LocalizedString>& Lines(QuestLineType type) const;

    bool HasItem(const Item& item) const; // it is among those that are asked for
    // It would be taken as it is. Nothing alive is.
    bool Accepts(const Item& item) const;
    // Its reward is there for good, so that nobody needs it again.
    bool IsDone() const;

    // ---- The reward, as the islander holds it out
    std::string RewardName() const;
    Mesh* RewardMesh() const;

private:
    QuestType _type = QuestType::Nothing;
    std::vector<Template*> _questItems; // none: anything
    bool _onlyCreatures = false;        // of anything
    uint8_t _totalItems = 1;
    Mesh* _interactableMesh = nullptr;
    BaitInfo* _baitToReceive = nullptr;
    uint8_t _islandToUnlock = 0;
    std::vector<LocalizedString> _linesLocalized, _onItemReceivedLinesLocalized,
        _onQuestCompletedLinesLocalized, _holdingItemLinesLocalized, _alreadyCompletedLinesLocalized;
};
