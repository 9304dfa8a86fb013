#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Bait;
class Creature;
class Template;
struct ItemInfoWeight;

// On the host: what bites, and what becomes of animals that fall into the sea. Stands in the scene "Game".
class CreatureManager : public Component {
    COMPONENT(CreatureManager, Component)
public:
    static inline Static<Ref<CreatureManager>> Instance;

    static bool IsDeepEnough(Vec3 bait) { return Instance && bait.y < Instance->_minBaitLevel; }
    // One of a list by chance; the usual one when that is empty, or would be a boss while another is there.
    Template* GetRandomItem(const std::vector<ItemInfoWeight>& weights) const;
    // One that lives, for each step: the sea takes it back. What has fallen through an island is put on top.
    void CheckForSea(Creature& creature) const;

protected:
    void OnCreate() override;

private:
    void TryToCatch(Bait& bait) const;
    void HookItem(const Template& item, Bait& bait) const;

    Template* _defaultFishable = nullptr;
    int _shinyCreatureChance = 1;        // percent
    float _minBaitLevel = -2.5f;         // heights: nothing bites above,
    float _removeAliveFishLevel = -2.5f; // and nothing comes back from below
};
