#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/core/Log.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/ShaderProgram.h"

FIELDS(SkinnedMeshRenderer, _skeleton)

void SkinnedMeshRenderer::OnCreate() { FindBones(); }

void SkinnedMeshRenderer::SetSkeleton(Object* skeleton) {
    _skeleton = skeleton;
    FindBones();
}

const std::vector<Ref<Object>>& SkinnedMeshRenderer::Bones() {
    if (_bound != (GetMesh() ? &GetMesh()->Data() : nullptr)) FindBones();
    return _bones;
}

void SkinnedMeshRenderer::FindBones() {
    _bones.clear();
    _bindPoses.clear();
    _bound = GetMesh() ? &GetMesh()->Data() : nullptr;
    if (!_bound) return;
    if (_bound->bones.size() > ShaderProgram::MaxBones)
        LogWarning("{} has more than {} bones", GetMesh()->Path(), int{ShaderProgram::MaxBones});
    Object& skeleton = _skeleton ? *_skeleton : object;
    std::vector<Mat4> atRest;
    for (const MeshData::Bone& bone : _bound->bones) {
        auto parent = static_cast<size_t>(bone.parent);
        Object* found = skeleton.FindBelow(bone.name);
        if (!found) {
            found = Object::Create(bone.name, bone.parent < 0 ? &skeleton : _bones[parent].Get());
            found->SetLocalPose(bone.position, bone.rotation);
        }
        Mat4 pose = Mat4::Pose(bone.position, bone.rotation, Vec3::One);
        atRest.push_back(bone.parent < 0 ? pose : atRest[parent] * pose);
        _bones.emplace_back(found);
        _bindPoses.push_back(atRest.back().Inverse());
    }
    _reach = 0;
    for (const MeshData::Vertex& vertex : _bound->vertices)
        if (vertex.bones[0] < _bindPoses.size())
            _reach = std::max(_reach, _bindPoses[vertex.bones[0]].Point(vertex.position).Length());
}

Bounds SkinnedMeshRenderer::GetBounds() const {
    Bounds bounds;
    if (!GetMesh()) return bounds;
    bool isNew = _bound != &GetMesh()->Data(); // the bones are looked for when the mesh is drawn
    if (isNew || _bones.empty()) return GetMesh()->GetBounds().Transformed(object.Matrix());
    float reach = _reach * object.Scale().y;
    for (const Ref<Object>& bone : _bones) {
        if (!bone) continue;
        bounds.Add(bone->Position() + Vec3::One * reach);
        bounds.Add(bone->Position() - Vec3::One * reach);
    }
    return bounds;
}

void SkinnedMeshRenderer::Draw(DrawList& list) {
    if (Bones().empty()) return MeshRenderer::Draw(list);
    _poses.clear();
    for (size_t i = 0; i < _bones.size() && i < ShaderProgram::MaxBones; i++)
        _poses.push_back(_bones[i] ? _bones[i]->Matrix() * _bindPoses[i] : object.Matrix());
    list.AddBent(*GetMesh(), *GetMaterial(), _poses, Extra());
}
