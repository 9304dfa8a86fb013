#pragma once
#include "world/InstanceManager.h"

class IslandGround;
class Random;

// Small plants and things on an island that nobody bumps into. The plants belong to the island's ground. The other
// things are spread over the surroundings of this object when the island loads.
class DecorationManager : public Component {
    COMPONENT(DecorationManager, Component)
public:
    struct DecorationType {
        RECORD(DecorationType)
        std::string InstanceName;       // name in the InstanceManager
        float MeshSize = 1;             // metres of free ground that each one needs
        float Density = 1;              // 1: side by side
        float PositionRandomness = 1;   // how far each is moved at random: 1 is half of MeshSize
        float RotationRandomness = 180; // degrees in both directions
        Vec2 ScaleRange{1, 1};
        std::vector<InstanceManager::Batch> SplitBatches;
    };

    // Called when the player changes the setting.
    static void ToggleLevelDecorations(bool to);

    // Places decorations on a square around the middle, wherever the ground is above `minHeight` and nothing blocks
    // decorations.
    static std::vector<InstanceManager::Batch> Strew(const DecorationType& type, Vec3 middle, float minHeight,
                                                     Random& random);

protected:
    void OnStart() override { Decorate(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline Static<Ref<DecorationManager>> _instance;
    static inline Static<bool> _staticRenderDecorations{true};
    Routine Decorate();
    void TakeGrowths();
    DecorationType& TypeOf(std::string_view instanceName);
    void SendBatchesToInstanceManager(bool enable);

    Ref<IslandGround> _ground;
    std::vector<DecorationType> _decorationTypes;
    float _minHeight = 0; // above this object
    bool _batchesSplit = false;
};
