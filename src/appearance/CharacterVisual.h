#pragma once
#include "core/Appearance.h"
#include "engine/scene/Component.h"

class SkinnedMeshRenderer;

// Shows a figure's body and clothes, which all move with the same bones. Invisible while this component is disabled.
class CharacterVisual : public Component {
    COMPONENT(CharacterVisual, Component)
public:
    void Show(const Appearance& look);

protected:
    void OnCreate() override;
    void OnEnable() override { Toggle(true); }
    void OnDisable() override { Toggle(false); }

private:
    void Toggle(bool visible);

    Ref<Object> _skeleton; // the parent of the bones; none: this object

    Appearance _look;
    std::array<Ref<SkinnedMeshRenderer>, 4> _parts;
};
