#pragma once
#include "engine/data/Asset.h"
#include "texts/LocalizedString.h"

class BaitInfo;
class Item;
class Mesh;
class Template;

// What the player gets who takes the reward. For Money there is no reward to take: each item is paid for at once.
ENUM(QuestType, GiveBait, Money, UnlockGrill, UnlockIsland, UnlockBoat, Nothing, FinalBoss)
// The occasion of a line: the player talks, brings an item, brings the last item, the reward waits, or nothing is left
// to do.
ENUM(QuestLineType, Default, ItemReceived, OnCompleted, HoldingItem, AlreadyCompleted)

// What an islander asks for, gives and says: data/Quests/Beer.quest.json.
class NPCQuest : public Asset {
    RECORD_ASSET(NPCQuest, ".quest.json")
public:
    QuestType Type() const { return _type; }
    uint8_t TotalItems() const { return _totalItems; }
    const BaitInfo* BaitToReceive() const { return _baitToReceive; }
    // Islands with a lower number than this are open afterwards.
    uint8_t IslandToUnlock() const { return _islandToUnlock; }
    const std::vector<LocalizedString>& Lines(QuestLineType type) const;

    bool HasItem(const Item& item) const; // the item is one of those asked for
    // Whether the item would be accepted in its present state. Living things never are.
    bool Accepts(const Item& item) const;
    // True when the reward is unlocked for good, so that nobody needs it again.
    bool IsDone() const;

    // ---- The reward in the islander's hand
    std::string RewardName() const;
    Mesh* RewardMesh() const;

private:
    QuestType _type = QuestType::Nothing;
    std::vector<Template*> _questItems; // none: all items are accepted
    bool _onlyCreatures = false;        // only matters if all items are accepted
    uint8_t _totalItems = 1;
    Mesh* _interactableMesh = nullptr;
    BaitInfo* _baitToReceive = nullptr;
    uint8_t _islandToUnlock = 0;
    std::vector<LocalizedString> _linesLocalized, _onItemReceivedLinesLocalized,
        _onQuestCompletedLinesLocalized, _holdingItemLinesLocalized, _alreadyCompletedLinesLocalized;
};
