#pragma once
#include "world/InstanceManager.h"

class IslandGround;
class Random;

// The small things that lie and grow on an island and are in nobody's way. What grows comes with the island's ground;
// what lies around, on whatever is there, is strewn over the surroundings of this object when the island loads.
class DecorationManager : public Component {
    COMPONENT(DecorationManager, Component)
public:
    struct DecorationType {
        RECORD(DecorationType)
        std::string InstanceName;       // as InstanceManager knows it
        float MeshSize = 1;             // metres that one needs for itself
        float Density = 1;              // 1: side by side
        float PositionRandomness = 1;   // parts of half that size
        float RotationRandomness = 180; // degrees to both sides
        Vec2 ScaleRange{1, 1};
        std::vector<InstanceManager::Batch> SplitBatches;
    };

    // The player's setting.
    static void ToggleLevelDecorations(bool to);

    // Over a square around the middle, wherever there is ground above `minHeight` and nothing forbids decorations.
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
