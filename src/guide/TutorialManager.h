#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Template;
class Tutorial;
class TutorialBox;

// Leads a new player through the first things to do, one at a time, and lists them with hints. Players who have done them
// all once are left alone in that world. Part of the player's own HUD.
class TutorialManager : public Component {
    COMPONENT(TutorialManager, Component)
public:
    // None: there is nothing left to learn.
    static const Tutorial* Current() { return _instance ? _instance->_current : nullptr; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Teach(const Tutorial* lesson);
    void OnDone(const Tutorial* lesson);

    static inline Static<Ref<TutorialManager>> _instance;

    // ---- Template
    Tutorial* _startingTutorial = nullptr;
    Ref<CanvasGroup> _tutorialHolder; // holds the boxes
    Template* _box = nullptr;

    const Tutorial* _current = nullptr;
    Ref<TutorialBox> _currentBox;
    bool _hide = false; // wished by a developer
};

// Stands over a thing in the world that a lesson is about, and shows an arrow as long as the lesson lasts.
class TutorialGuideArrow : public Component {
    COMPONENT(TutorialGuideArrow, Component)
protected:
    void OnFrame() override;

private:
    Tutorial* _tutorial = nullptr;
    Ref<Object> _arrow;
};
