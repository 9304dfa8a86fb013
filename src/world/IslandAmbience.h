#pragma once
#include "engine/scene/Component.h"

class AudioSource;

// What is always heard: the island from its shore, and the sea, which is louder farther out. Under water both are soft
// and dull, like everything in the sound group "Surroundings".
class IslandAmbience : public Component {
    COMPONENT(IslandAmbience, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdateIsland(const Object* body);
    void UpdateMuffling();

    Ref<AudioSource> _islandAmbientSource, _seaAmbientSource;
    float _islandAmbientVol = 0.2f, _seaAmbientVol = 0.5f;
    Vec2 _islandDistMinMax{3, 7}, _seaDistMinMax{3, 7};

    bool _islandAmbientPlaying = true;
    bool _isUnderWater = false;
    float _muffling = 1; // from 0 above the water to 1 below
};
