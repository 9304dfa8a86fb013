#pragma once
#include "engine/data/Asset.h"

// Reads a recipe after that which it names as its base, so that it only tells what is different.
template<class Recipe> bool ReadWithBase(const Json& json, ReadContext& context, Recipe& recipe,
                                         std::string_view suffix, int depth = 0) {
    static constexpr int Deepest = 4;
    if (const Json& base = json["base"]; base.Exists()) {
        std::string file = base.Text() + std::string(suffix);
        if (depth == Deepest) return context.Report(base, "these are based on each other in a circle");
        Json other;
        if (!Assets::Read(file, other))
            return context.Report(base, "there is no " + file + " that can be used");
        ReadContext otherContext(file);
        if (!ReadWithBase(other, otherContext, recipe, suffix, depth + 1)) return false;
    }
    return Recipe::TypeInfo.Read(&recipe, json, context);
}
