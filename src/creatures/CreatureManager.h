#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Bait;
class Creature;
class Template;
struct ItemInfoWeight;

// Decides on the host what bites, and what happens to animals that fall into the sea. Stands in the scene "Game".
class CreatureManager : public Component {
    COMPONENT(CreatureManager, Component)
public:
    static inline Static<Ref<CreatureManager>> Instance;

    static bool IsDeepEnough(Vec3 bait) { return Instance && bait.y < Instance->_minBaitLevel; }
    // Chooses an item from the list at random. Returns the default fish when the list is empty, or when a boss is
    // chosen while another boss is there.
    Template* GetRandomItem(const std::vector<ItemInfoWeight>& weights) const;
    // Called in each step for a living creature. Creatures that fall into the sea are removed; those that have fallen
    // through an island are put back on top.
    void CheckForSea(Creature& creature) const;
    // Host only. Makes the creature a rare variant, with a small chance; call this before it enters the session.
    static void MakeRareByChance(Creature& creature);

protected:
    void OnCreate() override;

private:
    void TryToCatch(Bait& bait) const;
    void HookItem(const Template& item, Bait& bait) const;

    Template* _defaultFishable = nullptr;
    int _shinyCreatureChance = 1;        // percent
    float _minBaitLevel = -2.5f;         // height; nothing bites at baits above this
    float _removeAliveFishLevel = -2.5f; // height; animals below this are removed
};
