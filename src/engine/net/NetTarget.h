#pragma once
#include "engine/core/Ref.h"
#include "engine/core/TypeName.h"

class ComponentType;
class Object;

// What a reference to something networked is on the wire: the number of its object and, if a component is meant, which.
// The class T may be only declared.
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
    // None when there is no such thing here, or one of another class.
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
