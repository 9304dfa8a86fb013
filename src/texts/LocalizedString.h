#pragma once
#include "engine/data/Value.h"

// The key of a text, as a field in data files: "_nameLocalized": "Coconut"
class LocalizedString {
public:
    const std::string& Text() const;
    const std::string& TextForHands() const; // see LocalizationManager

private:
    friend struct ValueTraits<LocalizedString>;
    std::string _key;
};

template<> struct ValueTraits<LocalizedString> {
    static bool Read(LocalizedString& value, const Json& json, ReadContext& context);
    static void Write(const LocalizedString& value, JsonWriter& writer) { writer.Text(value._key); }
};
