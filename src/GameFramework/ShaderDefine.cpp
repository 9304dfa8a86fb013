#include "GameFramework/ShaderDefine.h"
#include "engine/graphics/Renderer.h"

namespace GameFramework {

const ShaderProperty ShaderDefine::BaseMap("_BaseMap"), ShaderDefine::BaseColor("_BaseColor");

Color ShaderDefine::ColorOf(const Renderer& renderer) {
    const ShaderValues::Value* own = renderer.Values().Find(BaseColor);
    Vec4 color = own ? own->numbers : renderer.GetMaterial()->Get(BaseColor);
    return {color.x, color.y, color.z, color.w};
}

void ShaderDefine::SetColor(Renderer& renderer, Color color) { renderer.Values().Set(BaseColor, color); }

} // namespace GameFramework
