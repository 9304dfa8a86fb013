#pragma once
#include "GameFramework/UI/PropertyReference.h"

namespace GameFramework {

ENUM(BindingDirection, SourceUpdatesTarget, TargetUpdatesSource, BiDirectional)
ENUM(UpdateCondition, OnStart, OnUpdate, OnLateFrame, OnPhysicsStep)

// Copies one component's value to another component in each frame. For data files:
//     "PropertyBinding": {"source": {"target": "./Slider", "name": "_value"}, "target": {"target": "./Bar", "name": "_fill"}}
class PropertyBinding : public Component {
    COMPONENT(PropertyBinding, Component)
public:
    PropertyReference source, target;
    // Both directions only work between equal types.
    BindingDirection direction = BindingDirection::SourceUpdatesTarget;
    UpdateCondition update = UpdateCondition::OnUpdate;

    void UpdateTarget();

protected:
    void OnStart() override;
    void OnFrame() override { UpdateAt(UpdateCondition::OnUpdate); }
    void OnLateFrame() override { UpdateAt(UpdateCondition::OnLateFrame); }
    void OnStep() override { UpdateAt(UpdateCondition::OnPhysicsStep); }

private:
    void UpdateAt(UpdateCondition moment);
    void Copy(const PropertyReference& from, const PropertyReference& to);

    std::string mLastValue; // of the side that has changed last
    std::string _refused;   // a value that can't be converted is reported once, not in each frame
};

} // namespace GameFramework
