#include "engine/graphics/DecalRenderer.h"

FIELDS(DecalRenderer)

void DecalRenderer::OnCreate() {
    static Mesh square([] {
        MeshData mesh;
        for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}})
            mesh.vertices.push_back(
                {.position = {corner.x - 0.5f, corner.y - 0.5f, 0}, .normal = Vec3::Forward, .uv = corner});
        mesh.indices = {0, 1, 2, 0, 2, 3};
        return mesh;
    }());
    if (!GetMesh()) SetMesh(&square);
    SetCastsShadow(false);
    PreferMaterial("Materials/Unlit");
}
