#pragma once
#include "engine/graphics/Material.h"
#include "engine/math/Bounds.h"
#include "engine/scene/Component.h"

class DrawList;

// Base of all components that can be seen, on the layer of their object.
class Renderer : public Component {
    COMPONENT(Renderer, Component)
public:
    // Other renderers may use the same material.
    Material* GetMaterial() const;
    // A plain pointer is only for assets, because those are never destroyed.
    void SetMaterial(Material* material);
    void SetMaterial(std::shared_ptr<Material> material);
    // A copy of the material for this renderer alone, made by the first call.
    Material& OwnMaterial();
    // These values replace the material's values for this renderer, also after the material has changed.
    ShaderValues& Values() { return _values; }
    const ShaderValues& Values() const { return _values; }

    bool CastsShadow() const { return _castsShadow; }
    void SetCastsShadow(bool casts) { _castsShadow = casts; }

    // A hidden renderer isn't drawn, even while it is enabled: something else is shown in its place.
    bool IsHidden() const { return _isHidden; }
    void SetHidden(bool hidden) { _isHidden = hidden; }

    // The bounds in the world; empty when nothing can be seen.
    const Bounds& WorldBounds() const;

protected:
    // A box around everything that Draw draws, in the space of the object.
    virtual Bounds GetBounds() const = 0;
    // If true, GetBounds returns a box in the world, and is called in each frame.
    virtual bool IsInWorldSpace() const { return false; }
    virtual void Draw(DrawList& list) = 0;

    void OnEnable() override;
    void OnDisable() override;

    // Replaces the default material, unless a data file or code has chosen one already.
    void PreferMaterial(std::string_view path);
    // Call this when the shape has changed.
    void Moved() { _poseVersion = ~0u; }
    const ShaderValues* Extra() const { return _values.All().empty() ? nullptr : &_values; }

private:
    friend class WorldPainter;

    Material* _material = nullptr;
    bool _castsShadow = true;
    bool _isHidden = false;
    bool _wasDrawn = false;

    std::shared_ptr<Material> _own;
    bool _isCopy = false;
    ShaderValues _values;
    mutable Bounds _bounds;
    mutable uint32_t _poseVersion = ~0u;
};
