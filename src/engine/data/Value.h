#pragma once
// How values of each type are read from JSON, written to it and copied. Data files, saves and tools all use
// this.

#include "engine/core/Ref.h"
#include "engine/data/Json.h"
#include "engine/math/Curve.h"
#include "engine/math/Quat.h"
#include <array>
#include <limits>
#include <string>
#include <type_traits>

class RecordType;

// Where values are read from. Reports mistakes with file, line and field; the rest of the file is still read.
class ReadContext {
public:
    // Strict files are our own: an unknown field is a mistake. Saves, which may come from another version, aren't
    // strict: an unknown field is skipped.
    explicit ReadContext(std::string file, bool strict = true) : file(std::move(file)), strict(strict) {}
    virtual ~ReadContext() = default;

    // Logs "Items/Crate.object.json:12: _worth: a number was expected" and returns false.
    bool Report(const Json& at, std::string_view problem);

    // Finds the target of a reference; only files that describe objects have references.
    virtual Tracked* Resolve(const Json& reference, const RecordType& wanted);

    const std::string file;
    const bool strict;
    int problems = 0;
};

// Which copy stands for which original, when things that refer to each other are copied together.
class CopyMap {
public:
    virtual ~CopyMap() = default;
    virtual Tracked* CopyOf(Tracked* original) const = 0;
};

// Specialised for every type that can be a field:
//     static bool Read(T& value, const Json& json, ReadContext& context);  leaves the value alone when it fails
//     static void Write(const T& value, JsonWriter& writer);
//     static void Remap(T& value, const CopyMap& copies);                  only where references are inside
//     static void Preload(const Json& json);                               only where assets are inside
template<class T> struct ValueTraits;

// The ValueTraits of one type as plain functions, for lists of fields.
struct ValueType {
    bool (*read)(void* value, const Json& json, ReadContext& context);
    void (*write)(const void* value, JsonWriter& writer);
    void (*assign)(void* to, const void* from);
    void (*remap)(void* value, const CopyMap& copies); // none where no references are inside
    void (*preload)(const Json& json); // loads the assets that reading would need; none where there are none
    const std::type_info& (*type)();
};

template<class T>
concept HoldsReferences = requires(T& value, const CopyMap& copies) {
    ValueTraits<T>::Remap(value, copies);
};

template<class T>
concept HoldsAssets = requires(const Json& json) { ValueTraits<T>::Preload(json); };

template<class T> consteval auto PreloadOf() -> void (*)(const Json&) {
    if constexpr (HoldsAssets<T>)
        return &ValueTraits<T>::Preload;
    else
        return nullptr;
}

template<class T> consteval auto RemapOf() -> void (*)(void*, const CopyMap&) {
    if constexpr (HoldsReferences<T>)
        return [](void* value, const CopyMap& copies) {
            ValueTraits<T>::Remap(*static_cast<T*>(value), copies);
        };
    else
        return nullptr;
}

template<class T> inline constexpr ValueType ValueTypeOf = {
    [](void* value, const Json& json, ReadContext& context) {
        return ValueTraits<T>::Read(*static_cast<T*>(value), json, context);
    },
    [](const void* value, JsonWriter& writer) {
        ValueTraits<T>::Write(*static_cast<const T*>(value), writer);
    },
    [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
    RemapOf<T>(),
    PreloadOf<T>(),
    []() -> const std::type_info& { return typeid(T); },
};

#define DECLARE_VALUE(T)                                                                                     \
    template<> struct ValueTraits<T> {                                                                       \
        static bool Read(T& value, const Json& json, ReadContext& context);                                  \
        static void Write(const T& value, JsonWriter& writer);                                               \
    }
DECLARE_VALUE(bool);
DECLARE_VALUE(uint64_t);
DECLARE_VALUE(float);
DECLARE_VALUE(double);
DECLARE_VALUE(std::string);
DECLARE_VALUE(Vec2);
DECLARE_VALUE(Vec3); // [1, 2, 3], or one number for all three
DECLARE_VALUE(Vec4);
DECLARE_VALUE(Quat);     // [10, 20, 30] in degrees
DECLARE_VALUE(Color);    // "#rrggbb", "#rrggbbaa", or the name of a palette entry
DECLARE_VALUE(Curve);    // a number, or [[time, value], [time, value, in, out], …]
DECLARE_VALUE(Gradient); // [[time, color], …]
#undef DECLARE_VALUE

bool ReadInteger(int64_t& value, int64_t min, int64_t max, const Json& json, ReadContext& context);

template<std::integral T>
requires(!std::same_as<T, bool>) struct ValueTraits<T> {
    static bool Read(T& value, const Json& json, ReadContext& context) {
        using Limits = std::numeric_limits<T>;
        int64_t number = 0;
        if (!ReadInteger(number, Limits::min(), Limits::max(), json, context)) return false;
        value = static_cast<T>(number);
        return true;
    }
    static void Write(const T& value, JsonWriter& writer) { writer.Int(value); }
};

// An enumeration whose names can stand in data files: ENUM(DamageType, Fire, Poison)
#define ENUM(Name, ...)                                                                                      \
    enum class Name : uint8_t { __VA_ARGS__ };                                                               \
    [[maybe_unused]] constexpr std::string_view EnumNames(Name) { return #__VA_ARGS__; }

// `names` as written in the enumeration: "Fire, Poison = 4". Numbers are taken too.
bool ReadEnum(int64_t& value, std::string_view names, const Json& json, ReadContext& context);
std::string EnumName(int64_t value, std::string_view names);
template<class T>
requires std::is_enum_v<T>
std::string EnumName(T value) {
    return EnumName(static_cast<int64_t>(value), EnumNames(value));
}

template<class T>
requires std::is_enum_v<T>
struct ValueTraits<T> {
    static bool Read(T& value, const Json& json, ReadContext& context) {
        int64_t number = 0;
        if (!ReadEnum(number, EnumNames(T{}), json, context)) return false;
        value = static_cast<T>(number);
        return true;
    }
    static void Write(const T& value, JsonWriter& writer) { writer.Int(static_cast<int64_t>(value)); }
};

bool ReadsAsList(const Json& json, ReadContext& context);

template<class T> struct ValueTraits<std::vector<T>> {
    static bool Read(std::vector<T>& value, const Json& json, ReadContext& context) {
        if (!ReadsAsList(json, context)) return false;
        std::vector<T> items;
        for (const Json& item : json.Items()) {
            T element{};
            if (ValueTraits<T>::Read(element, item, context)) items.push_back(std::move(element));
        }
        value = std::move(items);
        return true;
    }
    static void Write(const std::vector<T>& value, JsonWriter& writer) {
        writer.BeginList();
        for (const T& item : value) ValueTraits<T>::Write(item, writer);
        writer.EndList();
    }
    static void Remap(std::vector<T>& value, const CopyMap& copies) requires HoldsReferences<T> {
        for (T& item : value) ValueTraits<T>::Remap(item, copies);
    }
    static void Preload(const Json& json)
        requires HoldsAssets<T>
    {
        for (const Json& item : json.Items()) ValueTraits<T>::Preload(item);
    }
};

template<class T, size_t N> struct ValueTraits<std::array<T, N>> {
    static bool Read(std::array<T, N>& value, const Json& json, ReadContext& context) {
        if (!ReadsAsList(json, context)) return false;
        if (json.Items().size() > N) return context.Report(json, "the list has more elements than fit");
        for (size_t i = 0; i < json.Items().size(); i++) ValueTraits<T>::Read(value[i], json[i], context);
        return true;
    }
    static void Write(const std::array<T, N>& value, JsonWriter& writer) {
        writer.BeginList();
        for (const T& item : value) ValueTraits<T>::Write(item, writer);
        writer.EndList();
    }
    static void Remap(std::array<T, N>& value, const CopyMap& copies) requires HoldsReferences<T> {
        for (T& item : value) ValueTraits<T>::Remap(item, copies);
    }
    static void Preload(const Json& json)
        requires HoldsAssets<T>
    {
        for (const Json& item : json.Items()) ValueTraits<T>::Preload(item);
    }
};
