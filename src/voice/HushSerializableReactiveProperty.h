#pragma once
#include "engine/core/Event.h"
#include "engine/data/Value.h"

// A value that reports changes and can be set in a template. Handlers get the new value; the property still holds the
// old one at that moment.
template<class T> class HushSerializableReactiveProperty {
public:
    HushSerializableReactiveProperty() = default;
    // Copies the value, but not the handlers.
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
