#pragma once
#include "player/PlayerBuffManager.h"

class Label;

// How long one of the player's favours lasts; it can't be seen without one.
class BuffInfoItem : public Component {
    COMPONENT(BuffInfoItem, Component)
public:
    void Refresh();

private:
    void SetRemaining(float seconds);

    PlayerBuffType _buff = PlayerBuffType::HealthRegen;
    Ref<Label> TimeText;
    int _shownSeconds = 0;
};
