#pragma once
#include "engine/scene/Component.h"

// Saves the world and the profile every few minutes. Stands in the scene "Game".
class AutoSaver : public Component {
    COMPONENT(AutoSaver, Component)
protected:
    void OnEnable() override { Work(); } // also after each visit to the cottage

private:
    Routine Work();
    float _intervalInMinutes = 5; // from 1 to 60
};
