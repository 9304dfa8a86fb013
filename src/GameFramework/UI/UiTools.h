#pragma once
#include "engine/scene/Object.h"

namespace GameFramework {

// Small things to do with objects, for whatever shows them.
class UiTools {
public:
    template<class T> static T* AddMissingComponent(Object& object) {
        T* component = object.Get<T>();
        return component ? component : object.Add<T>();
    }
    // With all below it when there all is switched off, so that something is seen.
    static void SetActive(Object* object, bool active);
    // "Canvas\Stick\Knob"
    static std::string GetHierarchy(const Object* object);
};

} // namespace GameFramework
