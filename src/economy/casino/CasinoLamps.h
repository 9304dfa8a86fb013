#pragma once
#include "engine/scene/Component.h"

class Renderer;

// Groups of lamps that light up one after the other. Each child object is a group.
class CasinoLamps : public Component {
    COMPONENT(CasinoLamps, Component)
public:
    static constexpr float IdlePace = 1.5f;

    // How many times a second the next group lights up: slowly to attract players, fast while something spins.
    void Blink(float pace) { _pace = pace; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void LightUp();

    float _pace = IdlePace;
    Color _dark{0.4f, 0.32f, 0.3f, 1}; // multiplies the color of lamps that are off

    std::vector<Ref<Renderer>> _groups;
    float _turns = 0;
};
