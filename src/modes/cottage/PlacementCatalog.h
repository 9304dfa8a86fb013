#pragma once
#include "engine/data/Asset.h"

class Mesh;
class Template;

ENUM(FurnitureType, Other, Bed, Sofa, Cabinet, Appliance)

// A kind of furniture.
struct PlacementDefinition {
    RECORD(PlacementDefinition)
    std::string Id; // as saves know it; upper and lower case are the same
    std::string DisplayName;
    FurnitureType Type = FurnitureType::Other;
    ::Template* Template = nullptr; // what it can do
    Mesh* Model = nullptr;          // what it looks like, also in lists
};

// All furniture that there is, and the box that it comes in.
class PlacementCatalog : public Asset {
    RECORD_ASSET(PlacementCatalog, ".catalog.json")
public:
    static const PlacementCatalog& Get();

    const std::vector<PlacementDefinition>& Items() const { return _items; }
    // None when there is no such kind, or not any more.
    const PlacementDefinition* Find(std::string_view furnitureId) const;
    Template* BoxTemplate() const { return _boxTemplate; }

    static bool IsSameId(std::string_view a, std::string_view b);

private:
    Template* _boxTemplate = nullptr;
    std::vector<PlacementDefinition> _items;
};
