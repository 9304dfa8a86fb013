/*
 * Reads and writes a map with string keys as a JSON record, handing the value of each member to
 * the traits of the element type. Entries are written in the map's name order.
 */
#pragma once
#include "engine/data/Value.h"
#include <map>

// Values by name: {"Guitar": …, "Flute": …}. Reading changes or adds the named values; all others stay.
template<class T> struct ValueTraits<std::map<std::string, T>> {
    static bool Read(std::map<std::string, T>& value, const Json& json, ReadContext& context) {
        if (!json.IsRecord()) return context.Report(json, "a record in braces was expected");
        for (const Json& item : json.Items()) {
            auto [place, isNew] = value.try_emplace(item.Key());
            // Only an entry added just now is taken out again; a name that was there before keeps
            // its place.
            if (!ValueTraits<T>::Read(place->second, item, context) && isNew) value.erase(place);
        }
        return true;
    }
    static void Write(const std::map<std::string, T>& value, JsonWriter& writer) {
        writer.BeginRecord();
        for (const auto& [name, item] : value) {
            writer.Key(name);
            ValueTraits<T>::Write(item, writer);
        }
        writer.EndRecord();
    }
};
