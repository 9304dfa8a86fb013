#pragma once
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include <memory>

class Boat;
class Item;
class Material;
class Mesh;
class Renderer;
class Texture;
class TexturePicture;

// A small picture of a model for screens, with its own light. A new picture is taken only when something has changed.
class InventoryMeshIcon : public Component {
    COMPONENT(InventoryMeshIcon, Component)
public:
    // The picture fills the parent.
    static InventoryMeshIcon* Create(Object& parent);

    void Build(const Item& item);
    void Build(const Item& item, uint8_t skin); // shows the item with that skin
    void Build(const Item& item, Mesh* mesh);   // shows another mesh of the item
    void Build(const Boat& boat, uint8_t skin);
    // Takes the materials from the renderer `look`, if one is given.
    void Build(Mesh* mesh, Vec3 rotation, const Renderer* look = nullptr);
    void SetColor(Color color); // multiplies the picture's colors

private:
    void OnLateFrame() override;
    bool TakePicture();
    int WantedPixels() const;

    std::shared_ptr<Texture> _texture;
    Ref<TexturePicture> _picture;
    Mesh* _mesh = nullptr;
    Quat _rotation;
    bool _isOld = false;
    Vec3 _middle;     // of the model as it is seen, in the view's space
    float _reach = 0; // half of its larger side there
    Ref<const Item> _item;
    Ref<const Renderer> _look;
    std::shared_ptr<Material> _skin; // replaces the model's material
};
