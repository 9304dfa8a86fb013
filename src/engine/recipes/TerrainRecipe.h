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
    Curve form;         // how much of it there is from the middle, 0, to the edge, 1
    float rough = 0;    // how ragged its edge is, as part of the width
    Color color = Color::Clear; // of the ground where it is strong; clear for that of the surroundings
    bool clear = false;         // nothing solid grows here
};

// A trodden way: level from side to side, without plants.
struct PathRecipe {
    RECORD(PathRecipe)
    std::vector<Vec2> at;
    float width = 2.5f;
    bool even = false; // climbs by the same slope all along, however steep the land is
};

// Models strewn over the ground.
struct PlantRecipe {
    RECORD(PlantRecipe)
    std::vector<std::string> models; // one of them each time
    std::vector<Vec2> at;            // only around this point or along this way, if given
    float width = 30;                // of that surrounding
    float spacing = 10;              // metres from one to the next
    float clumps = 0;                // 0 spreads them evenly, towards 1 they stand in ever fewer groups
    Vec2 height{0.8f, 1000}, slope{0, 30}, scale{0.85f, 1.2f};
    float clear = 2;    // metres kept from paths, buildings and, if solid, from cleared ground
    bool lean = false;  // follows the slope
    float sink = 0.05f; // metres below the ground
    bool solid = false; // is in one's way
};

// A single model, set on the ground.
struct PlaceRecipe {
    RECORD(PlaceRecipe)
    std::string model;
    Vec2 at;
    float turn = 0, rise = 0; // degrees, metres above the ground
    float scale = 1;
    bool water = false; // stands above y = 0 instead of the ground
    bool solid = true;
};

struct TerrainRecipe {
    RECORD(TerrainRecipe)
    float size = 320; // metres from side to side; the middle is 0
    float cell = 4;   // how long the sides of triangles are
    int seed = 1;
    std::vector<Vec2> coast;                      // a line around the land, made smooth and ragged
    float ragged = 6;                             // metres
    Curve shore = Curve::Linear(-40, -12, 40, 3); // heights by the distance from the coast, land positive
    float rough = 0.6f;                           // metres of bumps on the land
    std::vector<LandRecipe> land;
    std::vector<PathRecipe> paths;
    std::vector<PlantRecipe> plants;
    std::vector<PlaceRecipe> places;

    float beach = 2.2f; // up to this height there is sand
    float cliff = 38;   // degrees from which the ground is bare rock
    Color seabed = PaletteColor("sandLight"), deep = PaletteColor("sea"), wetSand = PaletteColor("wetSand"),
          sand = PaletteColor("sand"), grass = PaletteColor("grass"), meadow = PaletteColor("palmLight"),
          rock = PaletteColor("rock"), path = PaletteColor("path");
};
