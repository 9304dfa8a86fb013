#pragma once
#include "engine/scene/Component.h"

class IslandSpawner;
class Terrain;

// The visible part of an island, which can be seen from the other islands too, so it stands in the scene "Game". The
// solid part comes with the island's own scene. Islands that aren't open yet are hidden.
class IslandView : public Component {
    COMPONENT(IslandView, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdatePhantom(bool isPresent);

    Terrain* _terrain = nullptr;
    Ref<Object> _shown; // the scene may already have put moving things into it
    Ref<IslandSpawner> _waters;
    bool _isNear = false, _isPhantom = false; // the local player is near; and has come without the others
};
