#pragma once
#include "engine/scene/Component.h"

class Creature;
class DripText;
class Label;

// Short messages about fishing: a bite, the number of baits, the first catch of a kind of animal.
class FishingUI : public Component {
    COMPONENT(FishingUI, Component)
protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void CaughtFishUI(Vec3 pos, bool isDrip); // a place in the world
    void OnBaitChange(int amount, bool increased);
    void OnNewFishCaught(const Creature& creature);

    Ref<Object> _caughtFishHolder;
    Ref<DripText> _caughtFishDripText;
    Ref<Label> _baitDiffText;
    float _baitTextUpPos = 30;                                 // units that the text rises
    float _baitTextMoveTime = 0.25f, _baitTextLifeTime = 1;    // seconds
    float _randBaitTextPos = 25, _randBaitTextRotMulti = 2.5f; // units to the side, and degrees for each unit
    Ref<Object> _fishDiscoveredText;
    Ref<Label> _newFishNameText;
    Ref<DripText> _newFishDripText;

    Vec3 _caughtFishPos;
};
