#pragma once
#include "engine/graphics/ShaderValues.h"
#include "engine/scene/Component.h"

class Renderer;

// Something in the cottage that the player can use. It lights up while the player looks at it from nearby.
class PlacementHighlight : public Component {
    COMPONENT(PlacementHighlight, Component)
public:
    void SetHighlighted(bool value, Color color = Color::White);

protected:
    void OnDisable() override { SetHighlighted(false); }

private:
    // The values to restore; empty while it isn't highlighted.
    std::vector<std::pair<Ref<Renderer>, ShaderValues>> _originals;
};
