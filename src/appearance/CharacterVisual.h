#pragma once
#include "core/Appearance.h"
#include "engine/scene/Component.h"

class SkinnedMeshRenderer;

// Gives a figure its body and clothes, all on the same bones. Nothing of it is seen while this is disabled.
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

    Ref<Object> _skeleton; // has the bones below it; none: this object

    Appearance _look;
    std::array<Ref<SkinnedMeshRenderer>, 4> _parts;
};
