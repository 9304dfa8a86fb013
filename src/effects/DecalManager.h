#pragma once
#include "GameFramework/TurnList.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <map>

class Material;

// Flat marks on the world by name: splats, scorches, holes. Each kind has a pool; when the pool is
// empty, the oldest mark is reused.
//     DecalManager::SpawnDecal("BloodDecal1", hit.point, hit.normal, 0.5f, 1);
class DecalManager : public Component {
    COMPONENT(DecalManager, Component)
public:
    struct DecalInfo {
        RECORD(DecalInfo)
        std::string Name;
        Material* Picture = nullptr;
        int Amount = 10;
    };

    // Grows to its size in metres within `scaleTime` seconds.
    static void SpawnDecal(std::string_view decalName, Vec3 pos, Vec3 normal, float scale, float scaleTime);
    static void ClearDecals();

    // ---- The player's settings
    static inline Static<bool> UseBlood{true}, UseDamageNumbers{true};
    static void ToggleDecals(bool to);
    static void ToggleDecals() { ToggleDecals(_hideDecals); }
    static void ToggleBlood(bool to);
    static void ToggleDamageNumbers(bool to) { UseDamageNumbers = to; }

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<DecalManager>> _instance;
    static inline Static<bool> _hideDecals{false};

    std::vector<DecalInfo> _decals;
    std::map<std::string, TurnList<Ref<Object>>, std::less<>> _pools;
};
