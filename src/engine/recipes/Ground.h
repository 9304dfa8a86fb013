#pragma once
#include "engine/recipes/TerrainRecipe.h"

// The land as a function of x and z, before it is cut into triangles.
class Ground {
public:
    explicit Ground(const TerrainRecipe& recipe);
    Ground(const Ground&) = delete;

    float Height(Vec2 at) const;
    // Metres to the nearest path or building, or for what is solid also to the nearest cleared ground.
    float ToClearing(Vec2 at, bool isSolid) const;
    // Whether a kind of plant is at home there. They grow thinner towards the edge; `chance` is 0 to 1.
    static bool IsHome(const PlantRecipe& plant, Vec2 at, float chance);
    // What the ground wears, the uppermost first. A layer is seen where its cover is above 0, the last one everywhere.
    struct Layer {
        std::function<float(Vec3 at, Vec3 normal)> cover;
        std::function<Color(Vec3 at)> color;
    };
    const std::vector<Layer>& Layers() const { return _layers; }

private:
    struct Way {
        std::vector<Vec2> points;
        std::vector<float> heights;
    };
    static void Even(Way& way);
    // The part of a land form that is felt there, 0 to 1.
    float Weight(const LandRecipe& land, Vec2 at) const;
    float FromCoast(Vec2 at) const;
    void LayColors();
    // About -1 to 1: patches as wide as a village, speckles as wide as a step.
    float Patches(Vec3 at) const;
    float Speckles(Vec3 at) const;

    const TerrainRecipe& _recipe;
    std::vector<Vec2> _coast;
    std::vector<Way> _paths; // each lies on the land as the ones before it have left it
    std::vector<Layer> _layers;
};
