#include "engine/net/Half.h"
#include <cmath>

static constexpr int Bias = 15, FractionBits = 10, Special = 31;

Half::Half(float value) {
    uint16_t sign = std::signbit(value) ? 0x8000 : 0;
    float size = std::fabs(value);
    int exponent = 0;
    if (std::isnan(value)) {
        bits = Special << FractionBits | 1;
    } else if (size >= 65520) { // half-way to the first number that doesn't fit
        bits = Special << FractionBits;
    } else if (size > 0) {
        std::frexp(size, &exponent);
        exponent = std::max(exponent - 1, 1 - Bias); // below that the steps stay as they are
        auto steps = static_cast<int>(std::nearbyint(std::ldexp(size, FractionBits - exponent)));
        // Rounding up to the next power of two carries into the exponent by itself.
        bits = static_cast<uint16_t>(((exponent + Bias - 1) << FractionBits) + steps);
    }
    bits |= sign;
}

Half::operator float() const {
    int exponent = bits >> FractionBits & 31, fraction = bits & ((1 << FractionBits) - 1);
    if (exponent == Special) return 0;
    if (exponent > 0) fraction |= 1 << FractionBits;
    float size = std::ldexp(static_cast<float>(fraction), std::max(exponent, 1) - Bias - FractionBits);
    return bits & 0x8000 ? -size : size;
}

void WireTraits<Half>::Write(MessageWriter& writer, const Half& value) {
    writer.Byte(static_cast<uint8_t>(value.bits));
    writer.Byte(static_cast<uint8_t>(value.bits >> 8));
}

Half WireTraits<Half>::Read(MessageReader& reader) {
    Half value;
    value.bits = reader.Byte();
    value.bits = static_cast<uint16_t>(value.bits | reader.Byte() << 8);
    return value;
}
