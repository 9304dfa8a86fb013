#include "world/InstanceManager.h"
#include "GameFramework/Setter.h"
#include "engine/core/Log.h"
#include "engine/graphics/InstancedRenderer.h"
#include "engine/physics/Collider.h"

FIELDS(InstanceManager::InstanceType, Name, Mesh, Material, CastsShadow)
FIELDS(InstanceManager, _instanceTypes)

void InstanceManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    for (const InstanceType& type : _instanceTypes)
        if (GetInstanceType(type.Name) != &type)
            LogError("\"{}\" is listed twice in \"{}\"", type.Name, object.Name());
}

const InstanceManager::InstanceType* InstanceManager::GetInstanceType(std::string_view typeName) const {
    for (const InstanceType& type : _instanceTypes)
        if (type.Name == typeName) return &type;
    return nullptr;
}

InstanceManager::InstanceType* InstanceManager::Find(std::string_view typeName) {
    if (!_instance) return nullptr;
    const InstanceType* type = _instance->GetInstanceType(typeName);
    if (!type) LogError("\"{}\" lists no \"{}\": none of them are drawn", _instance->object.Name(), typeName);
    return const_cast<InstanceType*>(type);
}

InstancedRenderer* InstanceManager::AddBatch(InstanceType& type) {
    auto* batch = Object::Create(type.Name, &object)->Add<InstancedRenderer>();
    batch->SetMesh(type.Mesh);
    batch->SetCastsShadow(type.CastsShadow);
    if (type.Material) batch->SetMaterial(type.Material);
    type.Batches.push_back(batch);
    return batch;
}

void InstanceManager::AddInstance(std::string_view typeName, Vec3 pos, Quat rot, Vec3 scale) {
    InstanceType* type = Find(typeName);
    if (!type) return;
    bool isFull = type->Batches.empty() || type->Batches.back()->Poses().size() >= BatchSize;
    InstancedRenderer* batch = isFull ? _instance->AddBatch(*type) : type->Batches.back().Get();
    batch->Add(Mat4::Pose(pos, rot, scale));
}

void InstanceManager::ReplaceBatches(std::string_view typeName, const std::vector<Batch>& newBatches) {
    InstanceType* type = Find(typeName);
    if (!type) return;
    while (type->Batches.size() < newBatches.size()) _instance->AddBatch(*type);
    while (type->Batches.size() > newBatches.size()) {
        Destroy(&type->Batches.back()->object);
        type->Batches.pop_back();
    }
    for (size_t i = 0; i < newBatches.size(); i++) type->Batches[i]->SetPoses(newBatches[i]);
}

void InstanceManager::Clear() {
    if (!_instance) return;
    for (const InstanceType& type : _instance->_instanceTypes) ReplaceBatches(type.Name, {});
}

void InstanceManager::RemoveInstancesWithinBox(const BoxCollider& box) {
    RemoveInstances([bounds = box.GetBounds()](Vec3 place) { return bounds.Contains(place); });
}

void InstanceManager::RemoveInstances(const std::function<bool(Vec3 place)>& isInTheWay) {
    if (!_instance) return;
    for (const InstanceType& type : _instance->_instanceTypes)
        for (const Ref<InstancedRenderer>& batch : type.Batches) {
            Batch left = batch->Poses();
            std::erase_if(left, [&](const Mat4& pose) { return isInTheWay(pose.Point(Vec3::Zero)); });
            if (left.size() != batch->Poses().size()) batch->SetPoses(left);
        }
}

void InstanceManager::Append(std::vector<Batch>& batches, const Mat4& instance) {
    if (batches.empty() || batches.back().size() >= BatchSize) batches.emplace_back();
    batches.back().push_back(instance);
}
