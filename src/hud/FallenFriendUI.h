#pragma once
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class Player;
class WorldMark;

// Tells the player that a friend has fallen, and shows where, until somebody has picked up the body.
class FallenFriendUI : public Component {
    COMPONENT(FallenFriendUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

protected:
    void OnLateFrame() override;

private:
    Ref<CanvasGroup> _note;
    Ref<Label> _text;
    Ref<WorldMark> _mark;

    Ref<Player> _fallen; // whom the note is about
    std::string _name;
};
