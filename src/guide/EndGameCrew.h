#pragma once
#include "engine/scene/Component.h"

class CharacterVisual;

// Shows all players on the boat of the ending, each in their own clothes.
class EndGameCrew : public Component {
    COMPONENT(EndGameCrew, Component)
protected:
    void OnEnable() override;

private:
    std::vector<Ref<CharacterVisual>> _characters; // places for players
};
