#pragma once
#include "engine/data/Value.h"

// What has one level together, "Music" or "FX". data/Sounds/Groups.json names them, each with the one that it is heard
// through; everything goes through the first.
struct SoundGroup {
    int index = 0;

    static constexpr int Max = 32;
    static int Find(std::string_view name); // -1 when there is none of that name
    static std::string_view Name(int index);
    static int Parent(int index); // always before its children; -1 for the first

    constexpr bool operator==(const SoundGroup&) const = default;
};

// By name.
template<> struct ValueTraits<SoundGroup> {
    static bool Read(SoundGroup& value, const Json& json, ReadContext& context);
    static void Write(const SoundGroup& value, JsonWriter& writer);
};
