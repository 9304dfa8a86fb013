#pragma once
#include "engine/scene/Component.h"

class Button;
class Label;

// Lets dead players choose: they begin anew on the beach and leave everything behind, or, if they play alone, get up
// where they lie. When others play too, one of them can help instead.
class DeathPanel : public Component {
    COMPONENT(DeathPanel, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Open();
    void WaitForAnswer();
    void ShowChoices();
    void OnNormalReviveClicked();
    void OnAdvancedReviveClicked();
    void CompleteAdsRevive();

    Ref<Object> _root;
    Ref<Button> _normalReviveButton, _advancedReviveButton;
    Ref<Label> _hint;

    double _answerDue = 0; // real time; the host has woken the player by then
};
