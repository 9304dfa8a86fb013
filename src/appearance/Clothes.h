#pragma once
#include "core/Achievements.h"
#include "engine/data/Asset.h"
#include <vector>

class Mesh;

// A set of clothes, in a file like data/Clothes/Fisher.clothes.json. Each piece may be missing, and names the colors that it
// has by itself. In their models red is the first of them, green the second, blue the third, and magenta the skin.
class Clothes : public Asset {
    RECORD_ASSET(Clothes, ".clothes.json")
public:
    struct Piece {
        RECORD(Piece)
        Mesh* mesh = nullptr;
        Mesh* arms = nullptr;      // of an outfit with long sleeves: what its wearer sees of them
        std::vector<Color> colors; // three at most
    };
    Piece hat, outfit, accessory;
    Achievement achievement = Achievement::None; // brings it; none for what everybody has
};
