#include "creatures/Zavid3OFishAppearance.h"
#include "creatures/Creature.h"
#include "engine/graphics/Renderer.h"

FIELDS(Zavid3OFishAppearance, shinyMaterial, normalMaterial)

void Zavid3OFishAppearance::Apply(Renderer& target, const Item& item, const Mesh* displayedMesh) {
    const auto* appearance = item.Get<Zavid3OFishAppearance>();
    const auto* creature = item.Get<Creature>();
    if (!appearance || !creature) return;
    bool isRare = creature->IsDrip() || (displayedMesh && displayedMesh == creature->DripMesh());
    Material* material = isRare ? appearance->shinyMaterial : appearance->normalMaterial;
    if (material) target.SetMaterial(material);
}
