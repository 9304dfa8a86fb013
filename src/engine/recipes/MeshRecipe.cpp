#include "engine/recipes/MeshRecipe.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"

FIELDS(RepeatRecipe, count, move, turn, scale, moveBy, turnBy, scaleBy)
FIELDS(PartRecipe, box, ball, stone, cylinder, capsule, lathe, loft, tube, sheet, fin, parts, use, detail,
       sides, square, profile, width, round, thickness, bevel, taper, fold, bend, rough, seed, at, turn,
       scale, repeat, mirror, color, along, bands, top, tint, smooth, glow, sway, bone, skin, soft)
FIELDS(MeshRecipe, parts, shade, ground)

// Knows in which files a recipe is used, so that none can use itself.
class RecipeContext : public ReadContext {
public:
    RecipeContext(std::string file, const RecipeContext* user) : ReadContext(std::move(file)), _user(user) {}

    bool IsInside(std::string_view name) const { return file == name || (_user && _user->IsInside(name)); }

private:
    const RecipeContext* _user;
};

static bool Read(RecipeContext& context, const std::string& text, MeshRecipe& recipe) {
    Json json;
    std::string problem = Json::Parse(text, json);
    if (problem.empty()) return MeshRecipe::TypeInfo.Read(&recipe, json, context);
    LogError("{}: {}", context.file, problem);
    return false;
}

bool ReadMeshRecipe(std::string_view file, const std::string& text, MeshRecipe& recipe) {
    RecipeContext context(std::string(file), nullptr);
    return Read(context, text, recipe) && !recipe.parts.empty();
}

bool ValueTraits<PartRecipe>::Read(PartRecipe& part, const Json& json, ReadContext& context) {
    if (!PartRecipe::TypeInfo.Read(&part, json, context)) return false;
    int forms = 0;
    for (const char* form :
         {"box", "ball", "stone", "cylinder", "capsule", "lathe", "loft", "tube", "sheet", "fin"})
        forms += json[form].Exists();
    if (forms > 1) return context.Report(json, "a part has one form; put several into \"parts\"");
    if (part.use.empty()) return true;

    auto& user = static_cast<RecipeContext&>(context);
    std::string name = part.use + ".mesh.json", text;
    if (user.IsInside(name)) return context.Report(json["use"], "a recipe can't use itself");
    if (!Assets::Read(name, text)) return context.Report(json["use"], "there is no " + name);
    RecipeContext used(name, &user);
    MeshRecipe other;
    if (!::Read(used, text, other)) return false;
    part.parts.insert(part.parts.end(), other.parts.begin(), other.parts.end());
    return true;
}
void ValueTraits<PartRecipe>::Write(const PartRecipe& part, JsonWriter& writer) {
    PartRecipe::TypeInfo.Write(&part, writer);
}

bool ValueTraits<Paint>::Read(Paint& paint, const Json& json, ReadContext& context) {
    if (json.IsList()) return ValueTraits<std::vector<Color>>::Read(paint.colors, json, context);
    Color color;
    if (!ValueTraits<Color>::Read(color, json, context)) return false;
    paint.colors = {color};
    return true;
}
void ValueTraits<Paint>::Write(const Paint& paint, JsonWriter& writer) {
    ValueTraits<std::vector<Color>>::Write(paint.colors, writer);
}

template<size_t N> static bool ReadNumbers(std::array<float, N>& numbers, size_t needed, const Json& json,
                                           ReadContext& context) {
    if (!json.IsList() || json.Items().size() < needed || json.Items().size() > N)
        return context.Report(json, Format("{} to {} numbers in brackets were expected", needed, N));
    return ValueTraits<std::array<float, N>>::Read(numbers, json, context);
}

bool ValueTraits<Ring>::Read(Ring& ring, const Json& json, ReadContext& context) {
    std::array<float, 4> n{};
    if (!ReadNumbers(n, 2, json, context)) return false;
    ring = {n[0], n[1], json.Items().size() > 2 ? n[2] : n[1], n[3]};
    return true;
}
void ValueTraits<Ring>::Write(const Ring& ring, JsonWriter& writer) {
    ValueTraits<std::array<float, 4>>::Write({ring.position, ring.width, ring.depth, ring.shift}, writer);
}

bool ValueTraits<PathPoint>::Read(PathPoint& point, const Json& json, ReadContext& context) {
    std::array<float, 4> n{};
    if (!ReadNumbers(n, 3, json, context)) return false;
    point = {{n[0], n[1], n[2]}, n[3]};
    return true;
}
void ValueTraits<PathPoint>::Write(const PathPoint& point, JsonWriter& writer) {
    Vec3 p = point.position;
    ValueTraits<std::array<float, 4>>::Write({p.x, p.y, p.z, point.width}, writer);
}
