#pragma once
#include "engine/scene/Component.h"

class Label;
class ScreenRect;

// The shared purse: the number runs to what it is now, and each change floats up beside it.
class MoneyUI : public Component {
    COMPONENT(MoneyUI, Component)
public:
    void SetMoney(int to, int diff, bool gainedMoney);

protected:
    void OnStart() override;

private:
    void Count(int to);
    void FloatDifference(int diff, bool gainedMoney);

    Ref<ScreenRect> _moneyTextHolder;
    Ref<Label> _moneyText;
    int _totalMoneyTexts = 10; // at most
    float _moneyTextMoveTime = 0.25f, _moneyTextLifeTime = 2;
    Vec2 _moneyTextOffset{105, -55};                          // from the right end of the number, in units
    float _moneyTextRandomOffset = 12, _moneyTextUpPos = 25; // units
    Vec2 _moneyTextRotMinMax{2, 12};                         // degrees

    std::vector<Ref<Label>> _moneyTexts;
    int _curMoney = 0; // as it is shown
};
