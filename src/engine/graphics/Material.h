#pragma once
#include "engine/data/Asset.h"
#include "engine/graphics/Shader.h"

// How a surface is mixed with what lies behind it.
ENUM(Blend, None, Alpha, Add, Multiply)

// The look of a surface, from a file like Materials/Water.material.json:
//     {"shader": "Shaders/Water", "values": {"_Shallow": "shallows", "_Wave_Frequency_1": 0.4}, "blend": "Alpha"}
class Material : public Asset {
    RECORD_ASSET(Material, ".material.json")
public:
    // Used by renderers without a material; shows the colors of the model.
    static Material& Default();

    Shader* shader = nullptr;
    ShaderValues values;
    ShaderKeywords keywords;
    Blend blend = Blend::None;
    bool twoSided = false;
    bool repeats = false; // its textures repeat beyond their edges
    int order = 0;        // materials with a higher order are drawn later

    // A copy that may be changed; it has the name of the original.
    std::unique_ptr<Material> Copy() const;

    template<class T> void Set(ShaderProperty name, T value) { values.Set(name, std::move(value)); }
    // The shader's own value when the material has none; zeros when the shader doesn't know it either.
    Vec4 Get(ShaderProperty name) const;
    // Whether the shader reads that value.
    bool Has(ShaderProperty name) const { return shader && shader->Find(name); }

    // Different for each material; draw lists are sorted by it.
    uint64_t Number() const { return _number; }

private:
    const uint64_t _number = NextNumber();
    static uint64_t NextNumber();
};
