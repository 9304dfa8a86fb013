#pragma once
#include "engine/scene/Component.h"

class Renderer;

// Bulbs that light up in turn, one group of them below each child.
class CasinoLamps : public Component {
    COMPONENT(CasinoLamps, Component)
public:
    static constexpr float IdlePace = 1.5f;

    // So often in a second it is the next group's turn: seldom to call players, often while something spins.
    void Blink(float pace) { _pace = pace; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void LightUp();

    float _pace = IdlePace;
    Color _dark{0.4f, 0.32f, 0.3f, 1}; // what those are multiplied by whose turn it isn't

    std::vector<Ref<Renderer>> _groups;
    float _turns = 0;
};
