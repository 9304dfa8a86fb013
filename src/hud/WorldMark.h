#pragma once
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

class Label;

// Shows the player a place in the world: what is there, and how far away. If the place is out of view, the mark stands at
// the edge of the screen. Its owner calls Point or Hide in each frame, after the view has turned.
class WorldMark : public Component {
    COMPONENT(WorldMark, Component)
public:
    void Point(const std::string& label, Vec3 place);
    void Hide() { object.SetActive(false); }

private:
    void Write(const std::string& label, int metres, bool isBehind);

    Ref<Label> _text;

    // What the text was written for.
    std::string _label;
    int _metres = -1;
    bool _isBehind = false;
};
