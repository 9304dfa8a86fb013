#pragma once
#include "engine/scene/Component.h"

class Item;
class Material;
class Mesh;
class Renderer;

// The materials of an animal beyond that of its model: of the rare variant everywhere, and of the others in pictures on
// the screen. Stands beside the Creature.
class Zavid3OFishAppearance : public Component {
    COMPONENT(Zavid3OFishAppearance, Component)
public:
    // For the renderer of a picture that shows this mesh of the item. Changes nothing for other things.
    static void Apply(Renderer& target, const Item& item, const Mesh* displayedMesh);

    Material* shinyMaterial = nullptr;
    Material* normalMaterial = nullptr; // none: that of the model
};
