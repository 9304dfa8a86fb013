#pragma once
// For the sources of this folder only.

#include "engine/graphics/Gpu.h"
#include "engine/graphics/Shader.h"

class Material;

// One build of a shader.
struct ShaderProgram {
    // What all shaders may read; the textures of materials come after these.
    enum Unit { ShadowMap, SceneDepth, SceneColor, Patterns, FirstOfMaterial };
    enum Block { FrameBlock, BoneBlock };
    static constexpr int MaxBones = 128;

    struct Uniform {
        const Shader::Property* property;
        GLint location;
        int unit;
    };

    ShaderProgram(uint64_t keywords) : keywords(keywords) {}

    // False if it can't be built; the reason is in the log.
    bool Build(const Shader& shader, std::string_view source);
    // Uses the program for the next draws. `extra` values replace those of the material.
    void Use(const Material& material, const ShaderValues* extra);

    uint64_t keywords;
    GpuObject program{GpuObject::Program};
    bool isBroken = false;
    std::vector<Uniform> uniforms;
    uint32_t versions[3] = {}; // of the values that the program has now

private:
    void Connect(const Shader& shader);
};
