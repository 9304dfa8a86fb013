#pragma once
#include "engine/recipes/TerrainRecipe.h"

// The land as a function of x and z, before it is cut into triangles.
class Ground {
public:
    explicit Ground(const TerrainRecipe& recipe);
    Ground(const Ground&) = delete;

    float Height(Vec2 at) const;
    // Metres to the nearest path or building; for solid plants also to the nearest land with `clear`.
    float ToClearing(Vec2 at, bool isSolid) const;
    // Whether a plant grows at a place of the area that the recipe gives it. Plants get fewer towards the area's edge:
    // `chance` is a random number from 0 to 1.
    static bool IsHome(const PlantRecipe& plant, Vec2 at, float chance);
    // The ground's colours lie in layers, the uppermost first. A layer covers the ones below where its `cover` is above
    // 0; the last one is everywhere.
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
    // How much a land form changes the ground at a place, 0 to 1.
    float Weight(const LandRecipe& land, Vec2 at) const;
    float FromCoast(Vec2 at) const;
    void LayColors();
    // Noise from about -1 to 1: patches are as wide as a village, speckles as wide as a step.
    float Patches(Vec3 at) const;
    float Speckles(Vec3 at) const;

    const TerrainRecipe& _recipe;
    std::vector<Vec2> _coast;
    std::vector<Way> _paths; // each is laid on the land after the ones before it have changed it
    std::vector<Layer> _layers;
};
