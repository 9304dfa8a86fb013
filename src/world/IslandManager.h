#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

// The data that the scene "Game" has about each island, even while the island isn't loaded.
struct IslandInfo {
    RECORD(IslandInfo)
    Vec3 IslandPosition() const { return _spawnPosition ? _spawnPosition->Position() : Vec3(); }
    Vec3 MainQuestNpcPosition() const { return _mainQuestNpcPosition; }
    // `to` is false for the island where the players are.
    void Toggle(bool to);

private:
    Ref<Object> _spawnPosition; // at the island; only active while the players are elsewhere
    Ref<Object> _warning;       // only active while the players are on this island
    Vec3 _mainQuestNpcPosition;
};

// Loads the session's island next to the scene "Game"; only one island is loaded at a time. Islands are numbered from
// 0. Higher numbers than the last island's stand for the developers' own island, and 255 for none.
class IslandManager : public Component {
    COMPONENT(IslandManager, Component)
public:
    // While an island loads, only the latest request is remembered.
    static void LoadIsland(uint8_t islandId);
    static void UnloadIslands() { LoadIsland(NoIsland); }
    static bool IsWanted(uint8_t islandId) {
        return _instance && _instance->_wanted == islandId;
    } // the latest request
    static void OnIslandChange(uint8_t index);

    static inline Static<bool> IsLoading{false};
    static inline Static<int> TotalIslands{0}; // number of island scenes in the game
    static float NearPlayerRange();
    static const IslandInfo& GetIslandInfo(int index);
    static int NearestIsland(Vec3 place);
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
    Routine Work(); // loads and unloads until the wanted island is there
    void MoveEveryone();

    float _nearPlayerRange = 15;
    std::vector<IslandInfo> _islandInfos;

    uint8_t _wanted = NoIsland, _present = NoIsland;
    SceneWorkRef _loading; // of the present island
    std::string _scene;    // name of the present island's scene
};
