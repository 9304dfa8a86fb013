#pragma once
#include "engine/graphics/ShaderValues.h"

class Renderer;

namespace GameFramework {

// Access to values that most materials have.
class ShaderDefine {
public:
    static const ShaderProperty BaseMap, BaseColor;

    // The color of the whole model. Other models with the same material keep theirs.
    static Color ColorOf(const Renderer& renderer);
    static void SetColor(Renderer& renderer, Color color);
};

} // namespace GameFramework
