#include "GameFramework/UI/PropertyBinding.h"

namespace GameFramework {

FIELDS(PropertyBinding, source, target, direction, update)

void PropertyBinding::OnStart() {
    UpdateTarget();
    if (update == UpdateCondition::OnStart) SetEnabled(false);
}

void PropertyBinding::UpdateAt(UpdateCondition moment) {
    if (update == moment) UpdateTarget();
}

void PropertyBinding::UpdateTarget() {
    if (!source.IsValid() || !target.IsValid()) return;
    switch (direction) {
    case BindingDirection::SourceUpdatesTarget:
        return Copy(source, target);
    case BindingDirection::TargetUpdatesSource:
        return Copy(target, source);
    case BindingDirection::BiDirectional:
        if (!source.HasTypeOf(target)) return;
        if (source.Get() != mLastValue) return Copy(source, target);
        if (target.Get() != mLastValue) Copy(target, source);
    }
}

void PropertyBinding::Copy(const PropertyReference& from, const PropertyReference& to) {
    std::string value = from.Get();
    if (value != _refused && !to.Set(value)) _refused = value;
    mLastValue = std::move(value);
}

} // namespace GameFramework
