#pragma once
#include "engine/net/Wire.h"

// A number in 16 bits, for values that needn't be exact: three digits, up to 65504.
struct Half {
    uint16_t bits = 0;

    Half() = default;
    Half(float value); // rounds to the nearest possible value; numbers that are too large become infinite
    // Infinity and NaN, which only a hostile peer sends, read as 0.
    operator float() const;
};

template<> struct WireTraits<Half> {
    static void Write(MessageWriter& writer, const Half& value);
    static Half Read(MessageReader& reader);
    static std::string Shape() { return "Half"; }
};
