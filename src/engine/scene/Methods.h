#pragma once
#include "engine/core/Format.h"
#include "engine/scene/Component.h"
#include <tuple>

// Methods that data files may call by name, listed like fields: METHODS(Menu, OnPlay, OnBack). Data files can't call
// any other method.
struct Method {
    std::string_view name;
    // The argument is read like a field. A method with several arguments gets a list of them.
    void Call(Component& target, const Json& argument) const { call(target, name, argument); }
    void (*call)(Component& target, std::string_view name, const Json& argument);
};

class MethodList {
public:
    MethodList(const ComponentType& type, std::vector<Method> methods);
    // Looks in the base classes too.
    static const Method* Find(const ComponentType& type, std::string_view name);
};

// A call written in a data file: {"target": "/Menu", "method": "OnPlay", "argument": 3}, or for a method with several
// arguments: "argument": [3, "slowly"]
struct MethodCall {
    RECORD(MethodCall)
    Ref<Component> target;
    std::string method;
    Json argument;

    bool operator()() const; // false, and an error in the log the first time, if there is no such method
};

template<> struct ValueTraits<Json> {
    static bool Read(Json& value, const Json& json, ReadContext&) {
        value = json;
        return true;
    }
    static void Write(const Json&, JsonWriter& writer) { writer.Null(); }
};

template<class T> struct MethodTraits;
template<class Owner, class... Arguments> struct MethodTraits<void (Owner::*)(Arguments...)> {
    template<class Argument> using Value =
        std::conditional_t<std::same_as<std::remove_cvref_t<Argument>, std::string_view>, std::string,
                           std::remove_cvref_t<Argument>>;

    template<class T> static bool Read(T& value, const Json& json, size_t index, ReadContext& context) {
        return ValueTraits<T>::Read(value, sizeof...(Arguments) > 1 ? json[index] : json, context);
    }
    static void Call(Owner& owner, void (Owner::*method)(Arguments...), std::string_view name,
                     const Json& json) {
        std::tuple<Value<Arguments>...> values;
        ReadContext context(Format("Error calling {}.{}", owner.GetType().name, name));
        std::apply(
            [&](auto&... value) {
                size_t index = 0;
                if ((Read(value, json, index++, context) && ...)) (owner.*method)(value...);
            },
            values);
    }
};

template<auto Pointer> Method MethodOf(std::string_view name) {
    return {name, [](Component& target, std::string_view self, const Json& argument) {
                using Owner = typename MemberOf<decltype(Pointer)>::Class;
                MethodTraits<decltype(Pointer)>::Call(static_cast<Owner&>(target), Pointer, self, argument);
            }};
}

#define METHODS(Type, ...)                                                                                   \
    static const MethodList Type##Methods(Type::TypeInfo,                                                    \
                                          {__VA_OPT__(FIELDS_EXPAND(METHODS_NEXT(Type, __VA_ARGS__)))});
#define METHODS_NEXT(Type, name, ...)                                                                        \
    MethodOf<&Type::name>(#name) __VA_OPT__(, METHODS_AGAIN FIELDS_PARENS(Type, __VA_ARGS__))
#define METHODS_AGAIN() METHODS_NEXT
