#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class Button;
class CanvasGroup;
class Creature;
class InventoryMeshIcon;
class Label;
class Template;

// The journal: all animals, page by page. Those that the player hasn't caught yet are shadows. Clouds
// drift behind it.
class ThinkingUI : public Component {
    COMPONENT(ThinkingUI, Component)
public:
    void ToggleThinking();
    void ScrollThinkingPage(int pages); // round and round

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static constexpr int SlotsOnPage = 10;
    struct Slot {
        Ref<Object> card, rareMark;
        Ref<InventoryMeshIcon> icon;
        Ref<Label> name, worth;
        void Show(const Creature* creature);
    };
    Routine ShowPage();

    Ref<CanvasGroup> _holder;
    Ref<Object> _slotHolder;
    Ref<Label> _progressText, _dripProgressText;
    Ref<Button> _previousButton, _nextButton, _closeButton;
    Template* _slotTemplate = nullptr;
    float _slotAnimDelay = 0.04f;
    std::vector<Ref<Object>> _clouds; // each drifts about its parent
    Curve _cloudCurveX, _cloudCurveY; // over one round
    float _animSpeed = 0.07f;         // rounds a second
    float _animStrength = 30;         // units
    float _offsetStrength = 0.0013f;  // by how much of a round a unit on the screen sets them apart

    std::vector<Slot> _slots;
    int _curPage = 0;
    float _animTime = 0; // rounds
};
