#pragma once
#include "engine/core/Ref.h"
#include "engine/core/TypeName.h"

class ComponentType;
class NetComponent;
class Object;

// What a reference to something networked is on the wire: the number of its object and, if a component is meant, which.
struct NetTarget {
    uint32_t object = 0;
    uint8_t part = 0; // 0: the object itself

    bool operator==(const NetTarget&) const = default;

    // T may be a class that is only declared.
    template<class T> static NetTarget Of(Tracked* target) {
        if constexpr (std::same_as<T, Object>)
            return OfObject(target);
        else
            return OfPart(target);
    }
    // None when there is no such thing here, or one of another class.
    template<class T> T* Find() const {
        if constexpr (std::same_as<T, Object>)
            return FindObject();
        else
            return static_cast<T*>(FindPart(T::TypeInfo)); // only networked components can be referred to
    }

    // T may be a class that is only declared.
    template<class T> Ref<T> FindRef() const {
        if constexpr (std::same_as<T, Object>)
            return Ref<T>::OfUntyped(FindAny(nullptr));
        else
            return Ref<T>::OfUntyped(FindAny(TypeNamed<T>()));
    }

private:
    template<class T> static const ComponentType* TypeNamed() {
        static const ComponentType* const type = FindType(TypeName<T>());
        return type;
    }
    static const ComponentType* FindType(std::string_view name);
    Tracked* FindAny(const ComponentType* part) const; // or the object itself
    static NetTarget OfObject(Tracked* object);
    static NetTarget OfPart(Tracked* part);
    Object* FindObject() const;
    NetComponent* FindPart(const ComponentType& type) const;
};
