#pragma once
#include "engine/scene/Component.h"

class Item;
class Material;
class Mesh;
class Renderer;

// Materials that replace those of an animal's model: for the rare variant everywhere, and for other animals in pictures
// on the screen. Stands beside the Creature.
class Zavid3OFishAppearance : public Component {
    COMPONENT(Zavid3OFishAppearance, Component)
public:
    // Sets the material of a picture's renderer that shows this mesh of the item. Does nothing for items without this
    // component.
    static void Apply(Renderer& target, const Item& item, const Mesh* displayedMesh);

    Material* shinyMaterial = nullptr;
    Material* normalMaterial = nullptr; // none: the model's own material
};
