/*
 * Reads model recipes from JSON and resolves color names and used recipes on the way, so that the
 * result is one tree of parts. Each file gets a context with the colors known by name and a link
 * to the file that uses it. The readers of parts and paints cast their context to this type, so
 * they must be called through ReadRecipe. Colors enter the context before the record is read,
 * because a paint looks up its names at once.
 */
#include "engine/recipes/MeshRecipe.h"
#include "engine/core/Format.h"
#include "engine/data/Asset.h"
#include "engine/math/Math.h"

FIELDS(RepeatRecipe, count, move, turn, scale, moveBy, turnBy, scaleBy)
FIELDS(PartRecipe, box, ball, stone, cylinder, capsule, lathe, loft, tube, sheet, fin, parts, use, colors,
       detail, sides, square, profile, width, round, thickness, bevel, taper, fold, bend, rough, seed, at,
       turn, scale, repeat, mirror, color, along, bands, top, tint, smooth, glow, sway, bone, skin, soft)
FIELDS(MeshRecipe, colors, parts, shade, ground)

using Paints = std::map<std::string, Paint>;

// Knows the files that use the recipe, so that none can use itself, and the colors that they gave to it.
class RecipeContext : public ReadContext {
public:
    RecipeContext(std::string file, const RecipeContext* user, Paints paints)
        : ReadContext(std::move(file)), paints(std::move(paints)), _user(user) {}

    // Goes up through all users, so a loop over several files, such as A using B using A, is found
    // too.
    bool IsInside(std::string_view name) const { return file == name || (_user && _user->IsInside(name)); }

    Paints paints;

private:
    // Null for the outermost file. Otherwise it is a context on the stack of a read still in
    // progress, which outlives this one.
    const RecipeContext* _user;
};

static bool Read(RecipeContext& context, const AssetFile& file, const RecordType& type, void* recipe) {
    Json json;
    if (!file.Parse(json)) return false;
    Paints own;
    // Names in these colors find only those given by the user, as the recipe's own ones join the
    // context afterwards.
    if (json["colors"].Exists()) ValueTraits<Paints>::Read(own, json["colors"], context);
    context.paints.merge(own); // colors that were given replace the recipe's own ones
    return type.Read(recipe, json, context);
}

bool ReadRecipe(const AssetFile& file, const RecordType& type, void* recipe) {
    RecipeContext context(file.name, nullptr, {});
    return Read(context, file, type, recipe);
}

bool ValueTraits<PartRecipe>::Read(PartRecipe& part, const Json& json, ReadContext& context) {
    if (!PartRecipe::TypeInfo.Read(&part, json, context)) return false;
    int forms = 0;
    // Counts the keys that are present, whatever their values. None at all is fine, for a group.
    for (const char* form :
         {"box", "ball", "stone", "cylinder", "capsule", "lathe", "loft", "tube", "sheet", "fin"})
        forms += json[form].Exists();
    if (forms > 1) return context.Report(json, "a part has one form; put several into \"parts\"");
    if (part.use.empty()) return true;

    auto& user = static_cast<RecipeContext&>(context);
    AssetFile file{part.use, part.use + ".mesh.json", {}};
    // Checked before the file is read, since a loop would otherwise recurse without end.
    if (user.IsInside(file.name)) return context.Report(json["use"], "a recipe can't use itself");
    if (!Assets::Read(file.name, file.text)) return context.Report(json["use"], "there is no " + file.name);
    // The names in `part.colors` were already resolved with the user's colors, so they mean the
    // same inside the used recipe.
    RecipeContext used(file.name, &user, part.colors);
    MeshRecipe other;
    if (!::Read(used, file, MeshRecipe::TypeInfo, &other)) return false;
    // Only the parts are taken over; the used recipe's `shade` and `ground` have no effect here.
    part.parts.insert(part.parts.end(), other.parts.begin(), other.parts.end());
    return true;
}
void ValueTraits<PartRecipe>::Write(const PartRecipe& part, JsonWriter& writer) {
    PartRecipe::TypeInfo.Write(&part, writer);
}

Color Paint::At(float place) const {
    if (colors.size() < 2) return colors.empty() ? Color::White : colors[0];
    // With three colors, a place of 0.75 gives 1.5, halfway between the second and the third. At
    // 1, `first` is held at the last pair, so the result is the last color.
    float at = Clamp01(place) * static_cast<float>(colors.size() - 1);
    auto first = std::min(static_cast<size_t>(at), colors.size() - 2);
    return LerpUnclamped(colors[first], colors[first + 1], at - static_cast<float>(first));
}

bool ValueTraits<Paint>::Read(Paint& paint, const Json& json, ReadContext& context) {
    // Filled apart from `paint`, which stays unchanged if an item can't be read.
    Paint read;
    const Paints& paints = static_cast<RecipeContext&>(context).paints;
    for (const Json& item : json.IsList() ? json.Items() : std::vector{json}) {
        Color color;
        // The recipe's names come before the general color reader, and a name brings in all of its
        // colors.
        if (auto named = paints.find(item.Text()); named != paints.end())
            read.colors.insert(read.colors.end(), named->second.colors.begin(), named->second.colors.end());
        else if (ValueTraits<Color>::Read(color, item, context))
            read.colors.push_back(color);
        else
            return false;
    }
    paint = std::move(read);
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
    // [0.2, 0.5] gives a depth of 0.5, like the width, and a shift of 0 from the zeroed array.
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
