#pragma once
#include "engine/data/Value.h"
#include <memory>

class Texture;

// The name of a value that shaders read, looked up once:
//     static const ShaderProperty Cookness("_Cookness");      renderer->OwnMaterial().Set(Cookness, 0.5f);
class ShaderProperty {
public:
    explicit ShaderProperty(std::string_view name);
    const std::string& Name() const;
    bool operator==(const ShaderProperty&) const = default;

private:
    uint32_t _number;
};

// Switches that change how a shader is built, like "_RAINBOW". In data files a list of names; at most 64 in the game.
class ShaderKeywords {
public:
    ShaderKeywords(std::initializer_list<std::string_view> names = {}) {
        for (std::string_view name : names) Set(name, true);
    }
    void Set(std::string_view name, bool on);
    uint64_t Bits() const { return _bits; }
    static std::vector<std::string> Names(uint64_t bits);

private:
    static uint64_t Bit(std::string_view name);
    uint64_t _bits = 0;
};

// Numbers, vectors, colors and textures by name. In data files: {"_BaseColor": "sand", "_BaseMap": "Textures/Noise"}
class ShaderValues {
public:
    struct Value {
        ShaderProperty name;
        Vec4 numbers;
        std::shared_ptr<Texture> texture;
    };

    void Set(ShaderProperty name, float value) { Set(name, Vec4{value, 0, 0, 0}); }
    void Set(ShaderProperty name, Vec2 value) { Set(name, Vec4{value.x, value.y, 0, 0}); }
    void Set(ShaderProperty name, Vec3 value) { Set(name, Vec4{value.x, value.y, value.z, 0}); }
    void Set(ShaderProperty name, Color value) { Set(name, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(ShaderProperty name, Vec4 value);
    // A plain pointer is only for assets, because those are never destroyed.
    void Set(ShaderProperty name, Texture* texture);
    void Set(ShaderProperty name, std::shared_ptr<Texture> texture);
    void Clear();

    const Value* Find(ShaderProperty name) const;
    const std::vector<Value>& All() const { return _values; }
    // Changes with the contents; different contents never have the same version.
    uint32_t Version() const { return _version; }

private:
    Value& Place(ShaderProperty name);
    std::vector<Value> _values;
    uint32_t _version = 0;
};

template<> struct ValueTraits<ShaderValues> {
    static bool Read(ShaderValues& values, const Json& json, ReadContext& context);
    static void Write(const ShaderValues& values, JsonWriter& writer);
};
template<> struct ValueTraits<ShaderKeywords> {
    static bool Read(ShaderKeywords& keywords, const Json& json, ReadContext& context);
    static void Write(const ShaderKeywords& keywords, JsonWriter& writer);
};
