#pragma once
#include "engine/scene/Component.h"

// The ears: usually on the camera. Of several the one that was enabled last hears.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;
};
