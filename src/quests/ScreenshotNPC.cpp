#include "quests/ScreenshotNPC.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/Renderer.h"

FIELDS(ScreenshotNPC, _skinColor, _head, _outfit, _handLeft, _handRight)

void ScreenshotNPC::OnFrame() {
    if (_shaderSkinColor == _skinColor) return;
    _shaderSkinColor = _skinColor;
    for (const Ref<Renderer>& part : {_head, _outfit, _handLeft, _handRight})
        if (part) ShaderManager::SetPlayerColors(*part, _skinColor);
}
