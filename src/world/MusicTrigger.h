#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

// A place that has its own music while this device's player is there. After a boss or the ending the place's music
// begins again by itself.
class MusicTrigger : public Component {
    COMPONENT(MusicTrigger, Component)
public:
    static bool IsHeard(); // false while other music plays, or none

protected:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;

private:
    void Begin();
    void BeginAgain();

    static inline SessionStatic<Ref<MusicTrigger>> _latest;

    std::string _musicToPlay;
    bool _isInside = false; // this device's player
};
