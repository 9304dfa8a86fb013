#pragma once
#include "engine/data/Value.h"
#include <cstdint>
#include <string_view>

// Each object lies on one of 32 layers. data/Layers.json names them, and tells which ones don't collide.
class Layers {
public:
    static int Find(std::string_view name); // -1 when there is none of that name
    static std::string_view Name(int layer);
    // One bit for each layer that collides with this one.
    static uint32_t CollidesWith(int layer);
};

// A set of layers; in data files a list of names, or "All".
struct LayerMask {
    uint32_t bits = 0;

    static const LayerMask All;
    static LayerMask Of(std::initializer_list<std::string_view> names);

    constexpr bool Has(int layer) const { return bits >> layer & 1; }
    constexpr LayerMask operator|(LayerMask o) const { return {bits | o.bits}; }
    constexpr bool operator==(const LayerMask&) const = default;
};
inline constexpr LayerMask LayerMask::All{~0u};

template<> struct ValueTraits<LayerMask> {
    static bool Read(LayerMask& value, const Json& json, ReadContext& context);
    static void Write(const LayerMask& value, JsonWriter& writer);
};
