#pragma once
#include "voice/VcInputFilter.h"

class Player;

// Lets through what the player wants others to hear: everything, nothing, or only while a key is held. Also shows
// how loud the player is, and moves the player's mouth.
class AudioInputTypeFilter : public VcInputFilter {
    COMPONENT(AudioInputTypeFilter, VcInputFilter)
protected:
    void Filter(int index, std::span<float>& samples) override;

private:
    Ref<Player> _player;
};
