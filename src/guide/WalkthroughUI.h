#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class Picture;
class Toggle;
struct Objective;

// Shows what each island asks for, step by step, and how far the players have come. A tap on the present task opens it.
class WalkthroughUI : public Component {
    COMPONENT(WalkthroughUI, Component)
public:
    static inline SessionStatic<bool> IsOpen{false};
    static bool Close(); // false if it wasn't open

protected:
    void OnCreate() override;
    void OnDisable() override { Close(); }
    void OnFrame() override;

private:
    struct Step {
        Ref<Picture> card, icon;
        Ref<Label> number, text, markText;
        Ref<Object> mark; // marks the present step
    };
    void Open();
    void Show(int island);
    void ShowStep(int index, const Objective& present, bool isFolded);

    static inline Static<Ref<WalkthroughUI>> _instance;
    Ref<Object> _holder, _steps; // _steps is the parent of the cards
    Ref<Label> _tip;
    Ref<Button> _openButton, _closeButton, _revealButton;
    Ref<Toggle> _tracking;          // whether the mark in the world is shown
    std::vector<Ref<Button>> _tabs; // one for each island

    std::vector<Step> _cards;
    int _selected = 0; // index of the island
    bool _isRevealed = false;
    double _nextRefresh = 0; // real time
};
