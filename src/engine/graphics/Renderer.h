#pragma once
#include "engine/graphics/Material.h"
#include "engine/math/Bounds.h"
#include "engine/scene/Component.h"

class DrawList;

// Something that is seen, on the layer of its object.
class Renderer : public Component {
    COMPONENT(Renderer, Component)
public:
    // Shared with everyone who has the same.
    Material* GetMaterial() const;
    // A plain pointer is for assets, which stay.
    void SetMaterial(Material* material);
    void SetMaterial(std::shared_ptr<Material> material);
    // A copy for this renderer alone, made when it is first asked for.
    Material& OwnMaterial();
    // Values that this renderer has in place of those of its material, whichever that is.
    ShaderValues& Values() { return _values; }
    const ShaderValues& Values() const { return _values; }

    bool CastsShadow() const { return _castsShadow; }
    void SetCastsShadow(bool casts) { _castsShadow = casts; }

    // In the world; empty when nothing can be seen of it.
    const Bounds& WorldBounds() const;

protected:
    // Around everything that it draws, in the space of the object. It is asked again when the object has moved.
    virtual Bounds GetBounds() const = 0;
    // For those who don't draw there: their bounds are in the world, and they are asked in each frame.
    virtual bool IsInWorldSpace() const { return false; }
    virtual void Draw(DrawList& list) = 0;

    void OnEnable() override;
    void OnDisable() override;

    // In place of the default one, unless a data file or code has chosen already.
    void PreferMaterial(std::string_view path);
    // Its shape has changed.
    void Moved() { _poseVersion = ~0u; }
    const ShaderValues* Extra() const { return _values.All().empty() ? nullptr : &_values; }

private:
    friend class WorldPainter;

    Material* _material = nullptr;
    bool _castsShadow = true;

    std::shared_ptr<Material> _own;
    bool _isCopy = false;
    ShaderValues _values;
    mutable Bounds _bounds;
    mutable uint32_t _poseVersion = ~0u;
};
