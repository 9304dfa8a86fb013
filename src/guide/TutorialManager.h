#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <set>

class Tutorial;

// Leads a new player through the first things to do, one at a time. Who has done them all once is left alone in that world.
// Part of the player's own HUD.
class TutorialManager : public Component {
    COMPONENT(TutorialManager, Component)
public:
    // None: there is nothing left to learn.
    static const Tutorial* Current() { return _instance ? _instance->_current : nullptr; }
    static void Finish(); // whatever is left of it

protected:
    void OnStart() override;

private:
    void Learn(const Tutorial* step);

    static inline Static<Ref<TutorialManager>> _instance;
    Tutorial* _startingTutorial = nullptr;
    const Tutorial* _current = nullptr;
    std::set<const Tutorial*> _learned; // also before their turn
};

// Stands on a thing in the world that a step is about, so that the player is shown the way.
class TutorialGuideArrow : public Component {
    COMPONENT(TutorialGuideArrow, Component)
public:
    // The one of the present step; none when it is about no place.
    static const Object* Target();

protected:
    void OnCreate() override { Arrows->push_back(this); }

private:
    static inline Static<std::vector<Ref<TutorialGuideArrow>>> Arrows;
    Tutorial* _tutorial = nullptr;
};
