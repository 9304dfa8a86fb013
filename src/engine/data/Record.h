#pragma once
// Types with a list of their fields. The list is written once, in the source file, and serves data files,
// saves, copies and look-ups by name:
//
//     struct SavedItem {                           // header
//         RECORD(SavedItem)
//         int ID = 0;
//         float Worth = 1;
//     };
//     FIELDS(SavedItem, ID, Worth)                 // source file; a type without the line doesn't link

#include "engine/data/Value.h"

struct Field {
    std::string_view name;
    const ValueType* type;
    void* (*address)(void* owner);

    // Returns the field if it has this type, otherwise none.
    template<class T> T* As(void* owner) const {
        return type->type() == typeid(T) ? static_cast<T*>(address(owner)) : nullptr;
    }
};

class RecordType {
public:
    RecordType(std::string_view name, std::vector<Field> fields) : name(name), fields(std::move(fields)) {}

    const Field* Find(std::string_view field) const;
    // Members that are missing or null leave the field as it is.
    bool Read(void* record, const Json& json, ReadContext& context) const;
    void Write(const void* record, JsonWriter& writer) const;
    void Remap(void* record, const CopyMap& copies) const;
    void Preload(const Json& json) const;

    const std::string_view name;
    const std::vector<Field> fields;
};

#define RECORD(Type)                                                                                         \
    using FieldOwner = Type;                                                                                 \
    static const RecordType TypeInfo;                                                                        \
    static RecordType Describe(std::vector<Field> fields) { return {#Type, std::move(fields)}; }

template<class Member> struct MemberOf;
template<class Owner, class Value> struct MemberOf<Value Owner::*> {
    using Class = Owner;
    using Type = Value;
};

// Private members can be listed because the list stands in the initialiser of the class's own TypeInfo.
template<auto Member> Field FieldOf(std::string_view name) {
    using Of = MemberOf<decltype(Member)>;
    using Class = typename Of::Class;
    return {name, &ValueTypeOf<typename Of::Type>, [](void* owner) -> void* {
                return &(static_cast<Class*>(static_cast<typename Class::FieldOwner*>(owner))->*Member);
            }};
}

template<class T>
concept IsRecord = std::same_as<const RecordType, decltype(T::TypeInfo)>;

template<IsRecord T> struct ValueTraits<T> {
    static bool Read(T& value, const Json& json, ReadContext& context) {
        return T::TypeInfo.Read(&value, json, context);
    }
    static void Write(const T& value, JsonWriter& writer) { T::TypeInfo.Write(&value, writer); }
    static void Remap(T& value, const CopyMap& copies) { T::TypeInfo.Remap(&value, copies); }
    static void Preload(const Json& json) { T::TypeInfo.Preload(json); }
};

template<IsRecord T> std::string WriteJson(const T& record) {
    JsonWriter writer;
    T::TypeInfo.Write(&record, writer);
    return writer.Take();
}

#define FIELDS(Type, ...)                                                                                    \
    const decltype(Type::TypeInfo) Type::TypeInfo =                                                          \
        Type::Describe({__VA_OPT__(FIELDS_EXPAND(FIELDS_NEXT(Type, __VA_ARGS__)))});
// The preprocessor's way to repeat something for every argument.
#define FIELDS_PARENS ()
#define FIELDS_EXPAND(...) FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(__VA_ARGS__))))
#define FIELDS_EXPAND3(...) FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(__VA_ARGS__))))
#define FIELDS_EXPAND2(...) FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(__VA_ARGS__))))
#define FIELDS_EXPAND1(...) __VA_ARGS__
#define FIELDS_NEXT(Type, name, ...)                                                                         \
    FieldOf<&Type::name>(#name) __VA_OPT__(, FIELDS_AGAIN FIELDS_PARENS(Type, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_NEXT
