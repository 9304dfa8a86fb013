#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Button;
class Label;

// The ending: the screen turns black, then a boat sails into the sunset, with the time that the players needed, until
// the player returns to the menu. Stands in the scene "Game".
class EndGameUI : public Component {
    COMPONENT(EndGameUI, Component)
protected:
    void OnCreate() override;

private:
    void OnFinishGame(float playtime); // in seconds
    void Stop();                       // ends the ending at any point
    Routine Play(float playtime);
    Routine Return();
    static void ToggleCutscene(bool to);

    Ref<Object> _resultPanel;
    Ref<Label> _playtimeText;
    Ref<Button> _returnButton;

    Routine _playing;
    bool _returningToMenu = false;
};
