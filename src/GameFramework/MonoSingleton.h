#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

namespace GameFramework {

// A manager that lives as long as the game: class AdsManager : public MonoSingleton<AdsManager>. The first instance
// stays; a later one destroys its own object. Instance() makes one if there is none.
template<class T> class MonoSingleton : public Component {
public:
    static constexpr const ComponentType& TypeInfo = Component::TypeInfo;

    static T* Instance() {
        if (!*instance) *instance = Scenes::FindFirst<T>();
        if (!*instance) *instance = Object::Create(std::string(T::TypeInfo.name))->template Add<T>();
        return *instance;
    }
    // None if there is no instance yet; doesn't make one.
    static T* Existing() { return *instance; }

protected:
    // Called once, when this component has become the instance.
    virtual void OnAwake() {}

    void OnCreate() final {
        if (*instance && *instance != static_cast<T*>(this)) {
            Destroy(&object);
            return;
        }
        *instance = static_cast<T*>(this);
        Scenes::Persist(&object);
        OnAwake();
    }

private:
    static inline Static<Ref<T>> instance;
};

} // namespace GameFramework
