#pragma once
#include "engine/data/Asset.h"

class Mesh;
class Template;

ENUM(FurnitureType, Other, Bed, Sofa, Cabinet, Appliance)

// A kind of furniture.
struct PlacementDefinition {
    RECORD(PlacementDefinition)
    std::string Id; // the name in saves; upper and lower case are the same
    std::string DisplayName;
    FurnitureType Type = FurnitureType::Other;
    ::Template* Template = nullptr; // the object's behaviour
    Mesh* Model = nullptr;          // the model, also shown in lists
};

// All kinds of furniture, and the box that they come in.
class PlacementCatalog : public Asset {
    RECORD_ASSET(PlacementCatalog, ".catalog.json")
public:
    static const PlacementCatalog& Get();

    const std::vector<PlacementDefinition>& Items() const { return _items; }
    // None if there is no such kind, for example because it was removed from the game.
    const PlacementDefinition* Find(std::string_view furnitureId) const;
    Template* BoxTemplate() const { return _boxTemplate; }

    static bool IsSameId(std::string_view a, std::string_view b);

private:
    Template* _boxTemplate = nullptr;
    std::vector<PlacementDefinition> _items;
};
