#pragma once
#include "engine/data/Value.h"

ENUM(Difficulty, Easy, Default, Hard)

// Saved worlds may hold any number; only its lowest byte counts, so 258 is Hard. Numbers without a name change nothing.
template<> struct ValueTraits<Difficulty> {
    static bool Read(Difficulty& value, const Json& json, ReadContext& context) {
        int32_t number = 0;
        if (!ValueTraits<int32_t>::Read(number, json, context)) return false;
        value = static_cast<Difficulty>(static_cast<uint8_t>(number));
        return true;
    }
    static void Write(const Difficulty& value, JsonWriter& writer) {
        writer.Int(static_cast<int64_t>(value));
    }
};
