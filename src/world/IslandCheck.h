#pragma once
#include <cstdint>

struct IslandInfo;

// Islands are written by hand; these checks report mistakes in their files.
class IslandCheck {
public:
    // Checks the waters around all islands.
    static void CheckZones();
    // Checks the island that has just been loaded against its data in the scene "Game".
    static void CheckPresent(uint8_t index, const IslandInfo& info);
};
