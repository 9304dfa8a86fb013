#pragma once
#include "engine/core/Event.h"
#include "engine/data/Value.h"

// A value that tells when it changes, and that a template can set. Handlers get the new value, and still find the old
// one in the property.
template<class T> class HushSerializableReactiveProperty {
public:
    HushSerializableReactiveProperty() = default;
    // Whoever listens to one doesn't listen to its copies.
    HushSerializableReactiveProperty(const HushSerializableReactiveProperty& other) : _value(other._value) {}
    HushSerializableReactiveProperty& operator=(const HushSerializableReactiveProperty& other) {
        return *this = other._value;
    }

    HushSerializableReactiveProperty& operator=(T value) {
        if (value != _value) OnValueChanged(value);
        _value = std::move(value);
        return *this;
    }
    const T& Value() const { return _value; }
    operator const T&() const { return _value; }

    Event<const T&> OnValueChanged;

private:
    T _value{};
};

template<class T> struct ValueTraits<HushSerializableReactiveProperty<T>> {
    static bool Read(HushSerializableReactiveProperty<T>& property, const Json& json, ReadContext& context) {
        T value{};
        if (!ValueTraits<T>::Read(value, json, context)) return false;
        property = std::move(value);
        return true;
    }
    static void Write(const HushSerializableReactiveProperty<T>& property, JsonWriter& writer) {
        ValueTraits<T>::Write(property, writer);
    }
};
