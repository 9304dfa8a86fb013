#pragma once
#include "core/Achievements.h"
#include "engine/data/Asset.h"
#include <vector>

class Mesh;

// A set of clothes, in a file like data/Clothes/Fisher.clothes.json. Pieces may be missing. Each piece lists its
// standard colors; in its model, red stands for the first, green for the second, blue for the third, and magenta for
// the skin.
class Clothes : public Asset {
    RECORD_ASSET(Clothes, ".clothes.json")
public:
    struct Piece {
        RECORD(Piece)
        Mesh* mesh = nullptr;
        Mesh* arms = nullptr;      // the long sleeves of an outfit, as its wearer sees them
        std::vector<Color> colors; // three at most
    };
    Piece hat, outfit, accessory;
    Achievement achievement = Achievement::None; // unlocks the set; None: everybody has it
};
