#pragma once
#include "engine/net/Wire.h"

// A number in 16 bits, for streams that needn't be exact: three digits, up to 65504.
struct Half {
    uint16_t bits = 0;

    Half() = default;
    Half(float value); // to the nearest; what is too large becomes infinite
    // What is no finite number, which only a hostile peer sends, reads as 0.
    operator float() const;
};

template<> struct WireTraits<Half> {
    static void Write(MessageWriter& writer, const Half& value);
    static Half Read(MessageReader& reader);
};
