#pragma once
#include "engine/recipes/Scene.h"
#include "engine/recipes/TriangleTree.h"

// Finds the light that comes from a scene to its eye.
class Painter {
public:
    // The scene and the mesh must outlive the painter.
    Painter(const SceneRecipe& scene, const MeshData& mesh);

    // The light from one direction, as a linear color that may be brighter than 1; clear if nothing is there. `at` is 0
    // in the middle of the picture, and its y is 1 at the top.
    Color Sample(Vec2 at, bool& isWater) const;

private:
    Color Air(Vec3 direction) const; // the sky without clouds and sun
    Color Sky(Vec3 direction) const;
    Color Trace(Vec3 from, Vec3 direction) const;
    Color Surface(Vec3 from, Vec3 direction, const TriangleTree::Hit& hit) const;
    Color Water(Vec3 at, Vec3 direction, float distance, float ground) const;
    Color InHaze(Color color, Vec3 direction, float distance) const;

    const SceneRecipe& _scene;
    const MeshData& _mesh;
    TriangleTree _tree;
    std::vector<Color> _colors; // of the vertices
    Paint _sky;
    Vec3 _sun, _forward, _right, _up;
    Color _sunColor, _shallow, _deep, _skyMean;
};
