#pragma once
#include "engine/scene/Component.h"

namespace GameFramework {

// Lists objects and texts by number, for code that works with many kinds of screens. A screen with a class of its own
// should name its parts as fields instead.
class UIReference : public Component {
    COMPONENT(UIReference, Component)
public:
    int count() const { return static_cast<int>(objs.size()); }
    // None, or "", if the list has no such number.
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
