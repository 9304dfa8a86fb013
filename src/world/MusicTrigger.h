#pragma once
#include "engine/scene/Component.h"

// A place that has its own music while this device's player is there.
class MusicTrigger : public Component {
    COMPONENT(MusicTrigger, Component)
protected:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;

private:
    std::string _musicToPlay;
    bool _isPlaying = false;
};
