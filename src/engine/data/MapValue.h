#pragma once
#include "engine/data/Value.h"
#include <map>

// Values by name: {"Guitar": …, "Flute": …}
template<class T> struct ValueTraits<std::map<std::string, T>> {
    static bool Read(std::map<std::string, T>& value, const Json& json, ReadContext& context) {
        if (!json.IsRecord()) return context.Report(json, "a record in braces was expected");
        std::map<std::string, T> items;
        for (const Json& item : json.Items()) {
            T element{};
            if (ValueTraits<T>::Read(element, item, context)) items[item.Key()] = std::move(element);
        }
        value = std::move(items);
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
