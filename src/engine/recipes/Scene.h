#pragma once
#include "engine/media/Image.h"
#include "engine/recipes/MeshRecipe.h"

struct MeshData;

// A lamp in the scene.
struct LampRecipe {
    RECORD(LampRecipe)
    Vec3 at;
    Color color;
    float reach = 4; // metres at which the light has lost half of its strength
};

// A model in the scene, in a pose.
struct FigureRecipe {
    RECORD(FigureRecipe)
    std::string model;
    Vec3 at, turn;
    float scale = 1;
    std::map<std::string, Quat> pose; // turns of its bones against their rest
};

// Models under a sky, painted as the game would show them on a very good day.
struct SceneRecipe {
    RECORD(SceneRecipe)
    int width = 256, height = 256; // pixels
    std::string terrain;           // an island with everything on it
    std::vector<FigureRecipe> figures;
    std::vector<PartRecipe> parts;

    Vec3 eye{0, 1.7f, -5}, look;
    float fov = 40; // from bottom to top

    Vec3 sun{0.4f, 0.6f, -0.5f}; // direction to the sun
    Color sunColor{1, 0.94f, 0.82f, 1};
    float sunlight = 1.6f, skylight = 0.75f;
    Paint sky; // from the horizon up; without colors the background is clear
    float clouds = 0;
    float haze = 0; // distance (m) at which a third of a thing's colour is left; 0 for clear air
    float bloom = 0;

    bool water = false; // at y = 0
    Color shallow, deep;
    float waves = 0.06f;
    std::vector<LampRecipe> lamps;
};

// The texts of all recipes that a scene uses. The scene looks the same as long as this text is the same.
std::string SceneSource(const SceneRecipe& scene);
// All models of a scene as one mesh.
MeshData SceneMesh(const SceneRecipe& scene, std::string_view file);

// Takes seconds for a large picture, so it uses all cores.
Image PaintScene(const SceneRecipe& scene, const MeshData& mesh);
