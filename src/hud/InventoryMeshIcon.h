#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <memory>

class Item;
class Material;
class Mesh;
class Renderer;
class Texture;
class TexturePicture;

// A small picture of a model for screens, lit and framed for itself. It is taken when it is asked for; a picture that
// rests costs nothing.
class InventoryMeshIcon : public Component {
    COMPONENT(InventoryMeshIcon, Component)
public:
    // Fills the parent.
    static InventoryMeshIcon* Create(Object& parent);

    void Build(const Item& item);
    void Build(const Item& item, uint8_t skin); // as if it had that one
    void Build(const Item& item, Mesh* mesh);   // another one of its meshes
    // The look is that of a renderer, or plain.
    void Build(Mesh* mesh, Vec3 rotation, const Renderer* look = nullptr);
    void SetColor(Color color); // what the picture is multiplied by
    // Shows another side; 0 is the broadest.
    void Turn(float degrees);

private:
    std::shared_ptr<Texture> _texture;
    Ref<TexturePicture> _picture;
    Mesh* _mesh = nullptr;
    Quat _rotation;
    float _reach = 0;
    Ref<const Item> _item;
    Ref<const Renderer> _look;
    std::shared_ptr<Material> _skin; // in place of its material
};
