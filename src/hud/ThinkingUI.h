#pragma once
#include "GameFramework/UI/UIBase.h"
#include "engine/math/Curve.h"

class Creature;
class DripText;
class InventoryMeshIcon;
class Label;
class Template;
struct InputContext;

// The journal: all animals, page by page. Animals that the player hasn't caught yet are shown as shadows. Clouds drift
// in the background.
class ThinkingUI : public GameFramework::UIBase {
    COMPONENT(ThinkingUI, UIBase)
public:
    void Open(const Datas& datas) override;
    void Close() override;
    void PlayCloseAnimation(Callback onComplete) override;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnMove(const InputContext& input);
    void EndThinking();
    void ScrollThinkingPage(int pages); // after the last one comes the first one
    static constexpr int SlotsOnPage = 10;
    struct Slot {
        Ref<Object> card, rareMark;
        Ref<InventoryMeshIcon> icon;
        Ref<Label> name, worth;
        Ref<DripText> shimmer; // makes the name of a rare variant shimmer
        void Hide() const;
        void Show(const Creature* creature); // at no size yet
    };
    Routine ShowPage();

    Ref<Object> _slotHolder;
    Ref<Label> _progressText, _dripProgressText;
    Ref<Button> _previousButton, _nextButton, _closeButton;
    Template* _slotTemplate = nullptr;
    float _slotAnimDelay = 0.1f;
    std::vector<Ref<Object>> _clouds; // each drifts around its parent
    Curve _cloudCurveX, _cloudCurveY; // where a cloud is during one round
    float _animSpeed = 0.07f;         // rounds a second
    float _animStrength = 30;         // units that a cloud drifts
    float _offsetStrength = 0.0013f;  // share of a round between two clouds, for each unit between them

    std::vector<Slot> _slots;
    bool _isOpen = false;
    bool _isScrolling = false; // until the stick is back in the middle
    int _curPage = 0;
    float _animTime = 0; // rounds
};
