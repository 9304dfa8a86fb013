#pragma once
#include "engine/core/Ref.h"
#include "engine/core/TypeName.h"

class ComponentType;
class Object;

// How a reference to a networked object or component is sent: the number of the object and, for a component, which one
// it is. A forward declaration of class T is enough.
struct NetTarget {
    uint32_t object = 0;
    uint8_t part = 0; // 0: the object itself

    bool operator==(const NetTarget&) const = default;

    template<class T> static NetTarget Of(const Ref<T>& ref) {
        if constexpr (std::same_as<T, Object>)
            return OfObject(ref.Untyped());
        else
            return OfComponent(ref.Untyped());
    }
    // Returns none when there is no such object here, or when it has another class.
    template<class T> Ref<T> Find() const {
        if constexpr (std::same_as<T, Object>) {
            return Ref<T>::OfUntyped(FindObject());
        } else {
            static const ComponentType& type = TypeNamed(TypeName<T>());
            return Ref<T>::OfUntyped(FindComponent(type));
        }
    }

private:
    static const ComponentType& TypeNamed(std::string_view name);
    static NetTarget OfObject(Tracked* object);
    static NetTarget OfComponent(Tracked* component);
    Tracked* FindObject() const;
    Tracked* FindComponent(const ComponentType& type) const;
};
