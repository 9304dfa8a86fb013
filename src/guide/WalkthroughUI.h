#pragma once
#include "GameFramework/UI/UIBase.h"
#include "engine/core/World.h"

class Label;
class Picture;
class Toggle;
struct Objective;

// Shows what each island asks for, step by step, and how far the players have come. A tap on the present task opens it.
class WalkthroughUI : public GameFramework::UIBase {
    COMPONENT(WalkthroughUI, UIBase)
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    struct Step {
        Ref<Picture> card, plate, icon;
        Ref<Label> number, text, markText;
        Ref<Object> mark; // marks the present step
    };
    void Show(int island);
    void ShowStep(int index, const Objective& present, bool isFolded);

    Ref<Object> _steps; // the parent of the cards
    Ref<Label> _tip;
    Ref<Picture> _reminderIcon;
    Ref<Button> _closeButton, _revealButton;
    Ref<Toggle> _tracking;          // whether the mark in the world is shown
    std::vector<Ref<Button>> _tabs; // one for each island

    std::vector<Step> _cards;
    int _selected = 0;                                // index of the island
    bool _isRevealed = false;                         // until the players go to another island
    static inline SessionStatic<int> _revealedOn{-1}; // another world begins folded
    double _nextRefresh = 0;                          // real time
};
