#pragma once
#include "voice/VcInputFilter.h"

class Player;

// Lets through what the player wants to be heard: everything, nothing, or what he says while he holds a key. His mouth
// moves with it.
class AudioInputTypeFilter : public VcInputFilter {
    COMPONENT(AudioInputTypeFilter, VcInputFilter)
protected:
    void Filter(int index, std::span<float>& samples) override;

private:
    Ref<Player> _player;
};
