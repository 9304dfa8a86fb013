#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// Managers of the game's scenes have one registered instance each, `static inline Static<Ref<T>> Instance`, and
// register themselves in OnCreate. The newest one wins: the older component is destroyed, its object stays.
class Setter {
public:
    template<class T> static void SetSingleInstance(Static<Ref<T>>& instance, T* setTo) {
        if (*instance && *instance != setTo && !instance->IsDestroying()) Replace(**instance);
        *instance = setTo;
    }

private:
    static void Replace(Component& old);
};
