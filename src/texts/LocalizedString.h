#pragma once
#include "engine/data/Value.h"

// The key of a text, as a field in data files: "_nameLocalized": "Coconut"
class LocalizedString {
public:
    const std::string& Text() const;
    // The text whose key also has that word at the end, or else the usual one.
    const std::string& TextFor(std::string_view word) const;

private:
    friend struct ValueTraits<LocalizedString>;
    std::string _key;
};

template<> struct ValueTraits<LocalizedString> {
    static bool Read(LocalizedString& value, const Json& json, ReadContext& context);
    static void Write(const LocalizedString& value, JsonWriter& writer) { writer.Text(value._key); }
};
