#pragma once
#include "engine/scene/Component.h"

class AudioSource;

// The background sounds: the island, heard from its shore, and the sea, which gets louder farther out. Under water both
// are quiet and dull, like all sounds in the group "Surroundings". Also sees to it that only one piece of music is heard.
class IslandAmbience : public Component {
    COMPONENT(IslandAmbience, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdateIsland(const Object* body);
    void UpdateMuffling();
    void UpdateMusic();

    Ref<AudioSource> _islandAmbientSource, _seaAmbientSource;
    float _islandAmbientVol = 0.2f, _seaAmbientVol = 0.5f;
    Vec2 _islandDistMinMax{3, 7}, _seaDistMinMax{3, 7};

    bool _islandAmbientPlaying = true;
    bool _isUnderWater = false;
    float _muffling = 1;                        // 0 above water, 1 below
    float _radioSilence = 0, _musicSilence = 0; // 1 while they make room for other music
};
