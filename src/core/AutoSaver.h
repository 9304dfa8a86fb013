#pragma once
#include "engine/scene/Component.h"

// Saves the world and the profile so often that a game which ends without warning costs little. Stands in the scene
// "Game".
class AutoSaver : public Component {
    COMPONENT(AutoSaver, Component)
protected:
    void OnEnable() override { Work(); } // also after each visit to the cottage

private:
    Routine Work();
    float _interval = 20; // seconds
};
