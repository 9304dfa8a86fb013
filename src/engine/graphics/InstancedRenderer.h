#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/recipes/Mesh.h"

// Shows one mesh in many places of the world, without an object for each: plants, pebbles, arrows in a wall.
class InstancedRenderer : public Renderer {
    COMPONENT(InstancedRenderer, Renderer)
public:
    void SetMesh(Mesh* mesh);

    const std::vector<Mat4>& Poses() const { return _poses; }
    void SetPoses(const std::vector<Mat4>& poses);
    void Add(const Mat4& pose);

protected:
    Bounds GetBounds() const override { return _bounds; }
    bool IsInWorldSpace() const override { return true; }
    void Draw(DrawList& list) override;

private:
    Mesh* _mesh = nullptr;
    float _filled = 1; // see Filled; sparse decorations vanish sooner

    std::vector<Mat4> _poses;
    Bounds _bounds;
};
