#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class BoxCollider;
class InstancedRenderer;
class Material;
class Mesh;

// Draws things that exist in hundreds and need no objects of their own: plants, pebbles, arrows in a wall. The scene
// lists each kind under a name.
//     InstanceManager::AddInstance("Arrow", position, rotation, Vec3::One);
class InstanceManager : public Component {
    COMPONENT(InstanceManager, Component)
public:
    using Batch = std::vector<Mat4>; // places in the world
    static constexpr size_t BatchSize = 1000;

    struct InstanceType {
        RECORD(InstanceType)
        std::string Name;
        ::Mesh* Mesh = nullptr;
        ::Material* Material = nullptr; // none: the model's own colors
        bool CastsShadow = false;
        std::vector<Ref<InstancedRenderer>> Batches;
    };

    static void AddInstance(std::string_view typeName, Vec3 pos, Quat rot, Vec3 scale);
    static void ReplaceBatches(std::string_view typeName, const std::vector<Batch>& newBatches);
    static void Clear();
    static void RemoveInstancesWithinBox(const BoxCollider& box);
    static void RemoveInstances(const std::function<bool(Vec3 place)>& isInTheWay);
    const InstanceType* GetInstanceType(std::string_view typeName) const;

    // Starts a new batch when the last one is full.
    static void Append(std::vector<Batch>& batches, const Mat4& instance);

protected:
    void OnCreate() override;

private:
    static inline Static<Ref<InstanceManager>> _instance;
    static InstanceType* Find(std::string_view typeName);
    InstancedRenderer* AddBatch(InstanceType& type);

    std::vector<InstanceType> _instanceTypes;
};
