#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class Picture;

// The map of the way: what each island asks for, step by step, and how far the players have come. Opened by a tap on the
// present task.
class WalkthroughUI : public Component {
    COMPONENT(WalkthroughUI, Component)
public:
    static inline SessionStatic<bool> IsOpen{false};
    static bool Close(); // false when it wasn't open

protected:
    void OnCreate() override;
    void OnDisable() override { Close(); }

private:
    struct Step {
        Ref<Picture> card, icon;
        Ref<Label> number, text;
        Ref<Object> mark; // the present one
    };
    void Open();
    void Show(int island);

    static inline Static<Ref<WalkthroughUI>> _instance;
    Ref<Object> _holder, _steps; // holds the cards
    Ref<Label> _tip;
    Ref<Button> _openButton, _closeButton;
    std::vector<Ref<Button>> _tabs; // of the islands

    std::vector<Step> _cards;
};
