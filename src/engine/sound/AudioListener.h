#pragma once
#include "engine/scene/Component.h"

// Decides from where the player hears; usually on the camera. If there are several, the one that was enabled last
// counts.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;
};
