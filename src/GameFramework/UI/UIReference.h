#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Objects and texts by number, for code that works with screens of many kinds. A screen with a class of its own names its
// parts as fields instead.
class UIReference : public Component {
    COMPONENT(UIReference, Component)
public:
    int count() const { return static_cast<int>(objs.size()); }
    // None, or "", for a number that the lists don't have.
    Object* GetObject(int index) const;
    std::string GetConfig(int index) const;
    template<class T> T* GetPart(int index) const {
        Object* part = GetObject(index);
        return part ? part->Get<T>() : nullptr;
    }

private:
    std::vector<Ref<Object>> objs;
    std::vector<std::string> configs;
};

} // namespace GameFramework
