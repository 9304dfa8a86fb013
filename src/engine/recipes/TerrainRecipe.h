#pragma once
#include "engine/data/Palette.h"
#include "engine/data/Record.h"

// Raises, digs or levels the ground around a point or along a way.
struct LandRecipe {
    RECORD(LandRecipe)
    std::vector<Vec2> at; // x and z
    float width = 40;
    float height = 0;
    bool level = false; // brings the ground to that height instead of adding it; below the water it only digs
    Curve form;         // how much of the height is added, from the middle, 0, to the edge, 1
    float rough = 0;    // how ragged the edge is, as part of the width
    Color color = Color::Clear; // colour of the ground near the middle; clear for the colour of the surroundings
    bool clear = false;         // whether no solid plants grow here
};

// A trodden way: level from side to side, without plants.
struct PathRecipe {
    RECORD(PathRecipe)
    std::vector<Vec2> at;
    float width = 2.5f;
    bool even = false; // whether the path has the same slope everywhere, however steep the land is
};

// Models strewn over the ground.
struct PlantRecipe {
    RECORD(PlantRecipe)
    std::vector<std::string> models; // each plant is one of these
    std::vector<Vec2> at;            // if given, plants only grow around this point or along this way
    float width = 30;                // width of the area around `at`
    float spacing = 10;              // metres from one plant to the next
    float clumps = 0;                // 0 spreads the plants evenly; the nearer to 1, the fewer groups they stand in
    Vec2 height{0.8f, 1000}, slope{0, 30}, scale{0.85f, 1.2f};
    float clear = 2;    // metres to paths and buildings, and for solid plants to land with `clear`
    bool lean = false;  // whether plants lean with the slope instead of standing upright
    float sink = 0.05f; // metres that a plant is sunk into the ground
    bool solid = false; // whether players and things bump into the plant
};

// A single model, set on the ground.
struct PlaceRecipe {
    RECORD(PlaceRecipe)
    std::string model;
    Vec2 at;
    float turn = 0, rise = 0; // degrees, metres above the ground
    float scale = 1;
    float width = 6;    // metres; nothing else grows there, if the model is solid
    bool water = false; // whether `rise` is measured from the water (y = 0) instead of the ground
    bool solid = true;
};

struct TerrainRecipe {
    RECORD(TerrainRecipe)
    float size = 320; // metres from side to side; the middle is 0
    float cell = 4;   // length of the triangles' sides, in metres
    int seed = 1;
    std::vector<Vec2> coast;                      // corners of the coast, which is made smooth, then ragged
    float ragged = 6;                             // how far the coast strays from a smooth line, in metres
    Curve shore = Curve::Linear(-40, -12, 40, 3); // height by the distance from the coast, which is positive on land
    float rough = 0.6f;                           // metres of bumps on the land
    std::vector<LandRecipe> land;
    std::vector<PathRecipe> paths;
    std::vector<PlantRecipe> plants;
    std::vector<PlaceRecipe> places;

    float beach = 2.2f; // the ground is sand up to this height, in metres
    float cliff = 38;   // steeper ground is bare rock, in degrees
    Color seabed = PaletteColor("sandLight"), deep = PaletteColor("sea"), wetSand = PaletteColor("wetSand"),
          sand = PaletteColor("sand"), grass = PaletteColor("grass"), meadow = PaletteColor("palmLight"),
          rock = PaletteColor("rock"), path = PaletteColor("path");
};
