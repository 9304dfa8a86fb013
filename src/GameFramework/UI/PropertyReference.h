#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// A value of a component, by the name that its field has in data files: {"target": "./Bar", "name": "_fill"}. When data
// files may also call a method that sets it, here "SetFill", it is changed by that.
struct PropertyReference {
    RECORD(PropertyReference)
    Ref<Component> target;
    std::string name;

    bool IsValid() const { return target && !name.empty(); }
    bool HasTypeOf(const PropertyReference& other) const;
    std::string ToString() const; // "Picture._fill"

    std::string Get() const; // as it would stand in a data file; "" when there is none
    // Takes texts for numbers and the other way round. What can't be converted is reported and changes nothing.
    bool Set(const std::string& value) const;

private:
    const Field* Find() const;
};

} // namespace GameFramework
