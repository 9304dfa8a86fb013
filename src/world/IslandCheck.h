#pragma once
#include <cstdint>

struct IslandInfo;

// Islands are written by hand; these checks report mistakes in their files.
class IslandCheck {
public:
    // Of the waters around all islands.
    static void CheckZones();
    // Of the island that has just been loaded, against what the scene "Game" knows of it.
    static void CheckPresent(uint8_t index, const IslandInfo& info);
};
