#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Button;
class Label;
class ScreenRect;

// The ending: the screen turns black, then a boat sails into the sunset, with the credits and the time that the players
// needed, until the player returns to the menu. Stands in the scene "Game".
class EndGameUI : public Component {
    COMPONENT(EndGameUI, Component)
public:
    static inline Static<bool> IsShowingEndGame{false};

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnFinishGame(float playtime); // in seconds
    void Stop();                       // ends the ending at any point
    Routine Play(float playtime);
    Routine Return();
    static void ToggleCutscene(bool to);

    Ref<Object> _resultPanel;
    Ref<Label> _playtimeText;
    Ref<Button> _returnButton;
    Ref<ScreenRect> _credits; // roll over the screen again and again
    float _creditsSpeed = 60; // units a second

    Routine _playing;
    bool _returningToMenu = false;
};
