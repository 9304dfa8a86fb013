#pragma once
#include "engine/graphics/ShaderValues.h"
#include "engine/scene/Component.h"

class Renderer;

// What can be reached from where the player stands: it lights up when he looks at it.
class PlacementHighlight : public Component {
    COMPONENT(PlacementHighlight, Component)
public:
    void SetHighlighted(bool value, Color color = Color::White);

protected:
    void OnDisable() override { SetHighlighted(false); }

private:
    std::vector<std::pair<Ref<Renderer>, ShaderValues>> _originals; // while it is lit
};
