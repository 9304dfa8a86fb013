#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

// What the scene "Game" knows of each island, loaded or not.
struct IslandInfo {
    RECORD(IslandInfo)
    Vec3 IslandPosition() const { return _spawnPosition ? _spawnPosition->Position() : Vec3(); }
    Vec3 MainQuestNpcPosition() const { return _mainQuestNpcPosition; }
    // `to`: the players are elsewhere.
    void Toggle(bool to);

private:
    Ref<Object> _spawnPosition; // exists while players may sail to the island
    Ref<Object> _warning;       // there while it is the present one
    Vec3 _mainQuestNpcPosition;
};

// Loads the island that the session is on beside the scene "Game", one at a time. Islands are numbered from 0; what is
// beyond the last one is the developers' own, and 255 none.
class IslandManager : public Component {
    COMPONENT(IslandManager, Component)
public:
    // While an island loads, only the latest request is remembered.
    static void LoadIsland(uint8_t islandId);
    static void UnloadIslands() { LoadIsland(NoIsland); }
    static void OnIslandChange(uint8_t index);

    static inline Static<bool> IsLoading{false};
    static inline Static<int> TotalIslands{0}; // number of island scenes in the game
    static float NearPlayerRange();
    static const IslandInfo& GetIslandInfo(int index);
    static std::string GetIslandSceneName(uint8_t islandId);
    static bool IsIslandSceneName(std::string_view name);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr uint8_t NoIsland = 255;
    static inline Static<Ref<IslandManager>> _instance;
    Routine Work(); // until the wanted island is the present one
    void MoveEveryone();

    float _nearPlayerRange = 15;
    std::vector<IslandInfo> _islandInfos;

    uint8_t _wanted = NoIsland, _present = NoIsland;
    SceneWorkRef _loading; // of the present one
    std::string _scene;    // its name
};
