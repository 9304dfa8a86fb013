#pragma once
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

class Renderer;

// Gives a still figure an islander's skin, for pictures. Such a figure neither talks nor has quests.
class ScreenshotNPC : public Component {
    COMPONENT(ScreenshotNPC, Component)
protected:
    void OnFrame() override;

private:
    Color _skinColor = Color::White;
    Ref<Renderer> _head, _outfit, _handLeft, _handRight; // each may be missing

    Color _shaderSkinColor{}; // the color that the figure has now
};
