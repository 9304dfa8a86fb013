#pragma once
#include "engine/scene/Component.h"

// Methods that data files may call by name, listed like fields: METHODS(Menu, OnPlay, OnBack). Data files can't call
// any other method.
struct Method {
    std::string_view name;
    void (*call)(Component& target, const Json& argument); // methods have one argument at most, read like a field
};

class MethodList {
public:
    MethodList(const ComponentType& type, std::vector<Method> methods);
    // Looks in the base classes too.
    static const Method* Find(const ComponentType& type, std::string_view name);
};

// A call written in a data file: {"target": "/Menu", "method": "OnPlay", "argument": 3}
struct MethodCall {
    RECORD(MethodCall)
    Ref<Component> target;
    std::string method;
    Json argument;

    void operator()() const;
};

template<> struct ValueTraits<Json> {
    static bool Read(Json& value, const Json& json, ReadContext&) {
        value = json;
        return true;
    }
    static void Write(const Json&, JsonWriter& writer) { writer.Null(); }
};

template<class T> struct MethodTraits;
template<class Owner> struct MethodTraits<void (Owner::*)()> {
    static void Call(Owner& owner, void (Owner::*method)(), const Json&) { (owner.*method)(); }
};
template<class Owner, class Argument> struct MethodTraits<void (Owner::*)(Argument)> {
    using Plain = std::remove_cvref_t<Argument>;
    using Value = std::conditional_t<std::same_as<Plain, std::string_view>, std::string, Plain>;

    static void Call(Owner& owner, void (Owner::*method)(Argument), const Json& json) {
        Value argument{};
        ReadContext context("the call of a method");
        if (ValueTraits<Value>::Read(argument, json, context)) (owner.*method)(argument);
    }
};

template<auto Pointer> Method MethodOf(std::string_view name) {
    return {name, [](Component& target, const Json& argument) {
                using Owner = typename MemberOf<decltype(Pointer)>::Class;
                MethodTraits<decltype(Pointer)>::Call(static_cast<Owner&>(target), Pointer, argument);
            }};
}

#define METHODS(Type, ...)                                                                                             \
    static const MethodList Type##Methods(Type::TypeInfo,                                                              \
                                          {__VA_OPT__(FIELDS_EXPAND(METHODS_NEXT(Type, __VA_ARGS__)))});
#define METHODS_NEXT(Type, name, ...)                                                                                  \
    MethodOf<&Type::name>(#name) __VA_OPT__(, METHODS_AGAIN FIELDS_PARENS(Type, __VA_ARGS__))
#define METHODS_AGAIN() METHODS_NEXT
