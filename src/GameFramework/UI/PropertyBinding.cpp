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
        source.Get() != mLastValue ? Copy(source, target) : Copy(target, source);
    }
}

void PropertyBinding::Copy(const PropertyReference& from, const PropertyReference& to) {
    std::string value = from.Get();
    bool isNews = value != mLastValue;
    mLastValue = std::move(value);
    // A value that was refused isn't tried again in each frame.
    if (isNews) to.Set(mLastValue);
}

} // namespace GameFramework
