#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// Managers of the game's scenes register themselves in OnCreate: `static inline Static<Ref<T>> Instance`. The newest
// one stays: the older component is destroyed, but not its object.
class Setter {
public:
    template<class T> static void SetSingleInstance(Static<Ref<T>>& instance, T* setTo) {
        if (*instance && *instance != setTo && !instance->IsDestroying()) Replace(**instance);
        *instance = setTo;
    }

private:
    static void Replace(Component& old);
};
