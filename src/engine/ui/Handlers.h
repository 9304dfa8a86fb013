#pragma once
// For the sources of this folder only.

#include "engine/scene/Component.h"

// Calls all components of an object that implement `Handler`. If one throws, that is logged, and the others are still
// called.
template<class Handler, class Call> void Tell(const Ref<Object>& object, Call call) {
    if (!object) return;
    auto components = object->Components();
    for (const Ref<Component>& component :
         std::vector<Ref<Component>>(components.begin(), components.end())) {
        auto* handler = dynamic_cast<Handler*>(component.Get());
        if (handler && component->IsRunning())
            RunGuarded(component, "an event on a screen", [&] { call(*handler); });
    }
}
