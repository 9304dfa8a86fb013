#pragma once
#include "engine/scene/Component.h"

class Button;
class Creature;
class InventoryMeshIcon;
class Label;
class Template;

// The journal: all animals, page by page. Those that the player hasn't caught yet are shadows.
class ThinkingUI : public Component {
    COMPONENT(ThinkingUI, Component)
public:
    void ToggleThinking();
    void ScrollThinkingPage(int pages); // round and round

protected:
    void OnCreate() override;

private:
    static constexpr int SlotsOnPage = 10;
    struct Slot {
        Ref<Object> card, rareMark;
        Ref<InventoryMeshIcon> icon;
        Ref<Label> name, worth;
        void Show(const Creature* creature);
    };
    Routine ShowPage();

    Ref<Object> _holder, _slotHolder;
    Ref<Label> _progressText, _dripProgressText;
    Ref<Button> _previousButton, _nextButton, _closeButton;
    Template* _slotTemplate = nullptr;
    float _slotAnimDelay = 0.04f;

    std::vector<Slot> _slots;
    int _curPage = 0;
};
