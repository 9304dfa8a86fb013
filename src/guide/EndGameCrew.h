#pragma once
#include "engine/scene/Component.h"

class CharacterVisual;

// On the boat of the ending stand those who have played, as they look.
class EndGameCrew : public Component {
    COMPONENT(EndGameCrew, Component)
protected:
    void OnEnable() override;

private:
    std::vector<Ref<CharacterVisual>> _characters; // for so many of them
};
