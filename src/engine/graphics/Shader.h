#pragma once
#include "engine/data/Asset.h"
#include "engine/graphics/ShaderValues.h"

struct ShaderProgram;

// A program for the graphics device, from a file like Shaders/Model.glsl that holds both of its stages:
//
//     #keywords CUTOUT _RAINBOW              // switches that materials may set; each is a #define then
//     uniform vec4 _BaseColor; // 1 1 1 1    // what materials set by name, with what it is when nobody does
//     uniform sampler2D _BaseMap;
//     #include "Light.glsl"
//     #ifdef VERTEX … #else … #endif
class Shader : public Asset {
public:
    static const AssetKind Kind;
    // Returns none when the file, or one that it includes, can't be read.
    static std::unique_ptr<Asset> Read(const AssetFile& file);
    ~Shader() override;

    struct Property {
        ShaderProperty name;
        int size = 0; // of a vector; 0 for a texture
        Vec4 initial;
    };
    const std::vector<Property>& Properties() const { return _properties; }
    const Property* Find(ShaderProperty name) const;

    // Values that all shaders of the running game see, unless a material has its own.
    static ShaderValues& Globals();

    // Whether any of these keywords changes the shader.
    bool Knows(uint64_t keywords) const { return (_keywords & keywords) != 0; }
    bool HasProgram(uint64_t keywords) const;
    // The program for these keywords, built at its first use.
    ShaderProgram& Program(uint64_t keywords);

private:
    Shader();
    bool Include(std::string_view name, const std::string& text, int depth);
    void ReadProperty(std::string_view line);

    std::string _source;
    uint64_t _keywords = 0;
    std::vector<Property> _properties;
    std::vector<std::unique_ptr<ShaderProgram>> _programs;
};
