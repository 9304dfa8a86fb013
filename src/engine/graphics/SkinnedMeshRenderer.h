#pragma once
#include "engine/graphics/MeshRenderer.h"

// Shows a mesh that bends with its bones. These are objects with the names that the mesh gives them; those that don't
// exist yet are made in their rest pose when this is created. One without bones is shown as it is.
class SkinnedMeshRenderer : public MeshRenderer {
    COMPONENT(SkinnedMeshRenderer, MeshRenderer)
public:
    // Sets the object whose children are the bones. Clothes share the bones of a body. Default: this object.
    void SetSkeleton(Object* skeleton);
    // The bones in the order of the mesh.
    const std::vector<Ref<Object>>& Bones();

protected:
    void OnCreate() override;
    Bounds GetBounds() const override;
    bool IsInWorldSpace() const override { return true; }
    void Draw(DrawList& list) override;

private:
    void FindBones();

    Ref<Object> _skeleton;

    const MeshData* _bound = nullptr; // the mesh to which the found bones belong
    std::vector<Ref<Object>> _bones;
    std::vector<Mat4> _bindPoses, _poses;
    float _reach = 0; // metres from the farthest point to its bone
};
