#include "engine/scene/Layers.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include <array>

namespace {
struct LayerTable {
    std::array<std::string, 32> names;
    std::array<uint32_t, 32> collides;
};
} // namespace

static int IndexIn(const LayerTable& table, std::string_view name) {
    for (int i = 0; i < 32; i++)
        if (!table.names[i].empty() && table.names[i] == name) return i;
    return -1;
}

static LayerTable LoadTable() {
    LayerTable table;
    table.collides.fill(~0u);
    table.names[0] = "Default";
    Json json;
    if (!Assets::Read("Layers.json", json)) return table;
    ReadContext context("Layers.json");
    ValueTraits<std::array<std::string, 32>>::Read(table.names, json["layers"], context);
    for (const Json& layer : json["passThrough"].Items()) {
        int a = IndexIn(table, layer.Key());
        if (a < 0) context.Report(layer, "there is no such layer");
        for (int b = 0; b < 32 && a >= 0; b++) {
            const auto& others = layer.Items();
            auto isNamed = [&](const Json& other) {
                return !table.names[b].empty() && other.Text() == table.names[b];
            };
            if (layer.Text() != "All" && std::none_of(others.begin(), others.end(), isNamed)) continue;
            table.collides[a] &= ~(1u << b);
            table.collides[b] &= ~(1u << a);
        }
        for (const Json& other : layer.Items())
            if (IndexIn(table, other.Text()) < 0) context.Report(other, "there is no such layer");
    }
    return table;
}

static const LayerTable& Table() {
    static const LayerTable table = LoadTable();
    return table;
}

int Layers::Find(std::string_view name) { return IndexIn(Table(), name); }
std::string_view Layers::Name(int layer) {
    return layer >= 0 && layer < 32 ? Table().names[layer] : std::string_view();
}
uint32_t Layers::CollidesWith(int layer) { return Table().collides[layer & 31]; }

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (std::string_view name : names) {
        int layer = Layers::Find(name);
        if (layer >= 0)
            mask.bits |= 1u << layer;
        else
            LogWarning("There is no layer \"{}\"", name);
    }
    return mask;
}

bool ValueTraits<LayerMask>::Read(LayerMask& value, const Json& json, ReadContext& context) {
    if (json.Text() == "All") {
        value = LayerMask::All;
        return true;
    }
    if (!ReadsAsList(json, context)) return false;
    LayerMask mask;
    for (const Json& item : json.Items()) {
        int layer = Layers::Find(item.Text());
        if (layer < 0)
            context.Report(item, Format("there is no layer \"{}\"", item.Text()));
        else
            mask.bits |= 1u << layer;
    }
    value = mask;
    return true;
}

void ValueTraits<LayerMask>::Write(const LayerMask& value, JsonWriter& writer) {
    writer.BeginList();
    for (int i = 0; i < 32; i++)
        if (value.Has(i)) writer.Text(Layers::Name(i));
    writer.EndList();
}
