#pragma once
#include "engine/data/Value.h"
#include <array>
#include <tuple>

ENUM(ColoringPart, Skin, Hat, Outfit, Accessory)

// How a player's character looks, as it is sent to the host. The order of the parts is part of the protocol.
struct Appearance {
    struct Piece {
        uint8_t index = 0;          // place in the catalogue of appearance/SkinManager.h
        std::array<Vec3, 3> colors; // see appearance/Dyes.h; zeros mean the piece's own colors
        bool operator==(const Piece&) const = default;
    };
    // The skin has only one color. Its index is 0 for a person and 1 for a bean, which wears no clothes.
    std::array<Piece, 4> parts;

    Piece& operator[](ColoringPart part) { return parts[static_cast<size_t>(part)]; }
    const Piece& operator[](ColoringPart part) const { return parts[static_cast<size_t>(part)]; }
    bool IsBean() const { return (*this)[ColoringPart::Skin].index > 0; }
    bool operator==(const Appearance&) const = default;

    auto Wire() {
        auto& [skin, hat, outfit, accessory] = parts;
        auto colors = [](Piece& piece) {
            return std::tie(piece.colors[0], piece.colors[1], piece.colors[2]);
        };
        return std::tuple_cat(std::tie(skin.colors[0]), colors(outfit), colors(hat), colors(accessory),
                              std::tie(hat.index, outfit.index, accessory.index, skin.index));
    }
};
