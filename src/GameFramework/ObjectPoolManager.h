#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <deque>
#include <map>

// Keeps objects that are out of use, by name, for the next who needs one.
class ObjectPoolManager : public Component {
    COMPONENT(ObjectPoolManager, Component)
public:
    static inline Static<Ref<ObjectPoolManager>> Instance;

    // The one that has waited longest, active at the world's origin; none when there is none of that name.
    Object* GetObject(const std::string& name);
    void ReleaseObject(Object* object);
    void ClearPool(const std::string& name);
    void ClearAllPools();

protected:
    void OnCreate() override { Instance = this; }

private:
    std::map<std::string, std::deque<Ref<Object>>> _pool;
};
