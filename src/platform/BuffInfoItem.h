#pragma once
#include "player/PlayerBuffManager.h"

class Label;

// Shows how long one of the player's buffs still lasts. Hidden if the player doesn't have the buff.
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
