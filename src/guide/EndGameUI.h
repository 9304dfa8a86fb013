#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

class Button;
class Label;
class ScreenRect;

// The ending: the screen turns black, and then a boat sails into the sunset, with the credits and how long it all took,
// until the player goes back to the menu. Stands in the scene "Game".
class EndGameUI : public Component {
    COMPONENT(EndGameUI, Component)
public:
    static inline Static<bool> IsShowingEndGame{false};

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnFinishGame(float playtime); // in seconds
    void Stop();                       // at whatever point the ending is
    Routine Play(float playtime);
    Routine Return();
    static void ToggleCutscene(bool to);

    Ref<Object> _resultPanel;
    Ref<Label> _playtimeText;
    Ref<Button> _returnButton;
    Ref<ScreenRect> _credits; // roll over the screen, round and round
    float _creditsSpeed = 60; // units a second

    Routine _playing;
    bool _returningToMenu = false;
};
