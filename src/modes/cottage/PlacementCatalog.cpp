#include "modes/cottage/PlacementCatalog.h"
#include "engine/recipes/Mesh.h"
#include "engine/scene/Template.h"

FIELDS(PlacementDefinition, Id, DisplayName, Type, Template, Model)
FIELDS(PlacementCatalog, _boxTemplate, _items)

const PlacementCatalog& PlacementCatalog::Get() {
    static const PlacementCatalog empty;
    auto* catalog = Assets::Load<PlacementCatalog>("PlacementSystem/PlacementCatalog");
    return catalog ? *catalog : empty;
}

bool PlacementCatalog::IsSameId(std::string_view a, std::string_view b) {
    auto isSame = [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), isSame);
}

const PlacementDefinition* PlacementCatalog::Find(std::string_view furnitureId) const {
    for (const PlacementDefinition& item : _items)
        if (IsSameId(item.Id, furnitureId)) return &item;
    return nullptr;
}
