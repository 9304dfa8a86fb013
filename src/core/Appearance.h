#pragma once
#include "engine/math/Vector.h"
#include <cstdint>
#include <tuple>

// How a player's character looks, as it travels to the host. The order is part of the protocol.
struct Appearance {
    Vec3 skin, outfit, outfit2, outfit3, hat, hat2, hat3, accessory, accessory2, accessory3; // colors
    uint8_t hatIndex = 0, outfitIndex = 0, accessoryIndex = 0;
    bool isBean = false;

    auto Wire() {
        return std::tie(skin, outfit, outfit2, outfit3, hat, hat2, hat3, accessory, accessory2, accessory3,
                        hatIndex, outfitIndex, accessoryIndex, isBean);
    }
};
