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
    bool IsPhantom() const;

    Terrain* _terrain = nullptr;
    Ref<Object> _shown; // the scene may already have put moving things into it
    Ref<IslandSpawner> _waters;
};
