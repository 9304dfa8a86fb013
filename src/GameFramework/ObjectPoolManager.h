#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <deque>
#include <map>

// Keeps objects that aren't used now, by name, so that they can be used again.
class ObjectPoolManager : public Component {
    COMPONENT(ObjectPoolManager, Component)
public:
    static inline Static<Ref<ObjectPoolManager>> Instance;

    // Returns the object that has waited longest, active and at the world's origin; none if the pool of that name is
    // empty.
    Object* GetObject(const std::string& name);
    void ReleaseObject(Object* object);
    void ClearPool(const std::string& name);
    void ClearAllPools();

protected:
    void OnCreate() override { Instance = this; }

private:
    std::map<std::string, std::deque<Ref<Object>>> _pool;
};
