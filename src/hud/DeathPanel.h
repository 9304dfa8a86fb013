#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;
class Player;

// Lets the dead choose: begin anew on the beach and leave everything behind, or, who plays alone, get up where they lie.
// Together with others, one of them can help instead.
class DeathPanel : public Component {
    COMPONENT(DeathPanel, Component)
public:
    void Open(); // when the player has seen what happened to him
    void Close();

    // For who got up where he lay: all health, and more of it for a while. The host's player only.
    static void ApplyAdvancedReviveRewards(Player& player);

protected:
    void OnCreate() override;

private:
    Routine Show();
    void OnNormalReviveClicked();
    void OnAdvancedReviveClicked();

    Ref<Object> _root;
    Ref<Button> _normalReviveButton, _advancedReviveButton;
    Ref<Label> _hint;
    float _secondsToRealize = 1;
};
