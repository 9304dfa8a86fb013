#pragma once
#include "engine/data/Value.h"

// Sounds that share one volume, like "Music" or "FX". data/Sounds/Groups.json names the groups and their parents: the
// volume of a parent counts for its children too. All groups are below the first one.
struct SoundGroup {
    int index = 0;

    static constexpr int Max = 32;
    static int Find(std::string_view name); // -1 when there is none of that name
    static std::string_view Name(int index);
    static int Parent(int index); // always before its children; -1 for the first

    constexpr bool operator==(const SoundGroup&) const = default;
};

// Data files name groups.
template<> struct ValueTraits<SoundGroup> {
    static bool Read(SoundGroup& value, const Json& json, ReadContext& context);
    static void Write(const SoundGroup& value, JsonWriter& writer);
};
