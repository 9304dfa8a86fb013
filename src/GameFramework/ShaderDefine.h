#pragma once
#include "engine/graphics/ShaderValues.h"

class Renderer;

namespace GameFramework {

// Values that most materials have.
class ShaderDefine {
public:
    static const ShaderProperty BaseMap, BaseColor;

    // What colors the whole model, this one alone.
    static Color ColorOf(const Renderer& renderer);
    static void SetColor(Renderer& renderer, Color color);
};

} // namespace GameFramework
