#pragma once
#include "engine/animation/Spring6.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class Picture;

// Whom the players fight, how much of it is left, and how long it stays. Each loss of health gives the bar a jolt.
class BossUI : public Component {
    COMPONENT(BossUI, Component)
public:
    void ToggleBossUI(bool to);
    void UpdateBossHp(int curHp);

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    void Jolt(float loss);
    void ShowTimeLeft();

    Ref<CanvasGroup> _bossCanvasLerped, _countdownGroup;
    Ref<Object> _bossHpToMove; // what is shaken
    Ref<Label> _bossNameText, _timeCountdownText;
    Ref<Picture> _bossHealth, _bossHealthLerped; // the second one follows
    Ref<Picture> _timeLeftImage;
    float _bossShakeForce = 750, _bossShakeAngForce = 10;

    Spring6 _shake{.move = {1200, 12}, .turn = {120, 20}};
    Vec3 _bossHpStartPos;
    int _shownSeconds = 0; // in the countdown
};
