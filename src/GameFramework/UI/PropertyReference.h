#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// A component's value, by its field's name in data files: {"target": "./Bar", "name": "_fill"}. If data files may call
// a method that sets the value, here "SetFill", Set calls that method.
struct PropertyReference {
    RECORD(PropertyReference)
    Ref<Component> target;
    std::string name;

    bool IsValid() const { return target && !name.empty(); }
    bool HasTypeOf(const PropertyReference& other) const;
    std::string ToString() const; // "Picture._fill"

    std::string Get() const; // as written in a data file; "" if there is no such field
    // Converts between texts and numbers. A value that can't be converted is reported and changes nothing.
    bool Set(const std::string& value) const;

private:
    const Field* Find() const;
};

} // namespace GameFramework
