#pragma once
#include "engine/scene/Component.h"

class Label;
class ScreenRect;

// The money that all players share. The number counts up or down to its new value, and each change floats up beside it.
class MoneyUI : public Component {
    COMPONENT(MoneyUI, Component)
protected:
    void OnStart() override;

private:
    void OnChange();
    void Count(int to);
    void FloatDifference(int diff, bool gainedMoney);

    Ref<ScreenRect> _moneyTextHolder;
    Ref<Label> _moneyText;
    Ref<Label> _floatingText;  // the template of the texts that float up
    int _totalMoneyTexts = 10; // at most so many texts float up at the same time
    float _moneyTextMoveTime = 0.25f, _moneyTextLifeTime = 3;
    Vec2 _moneyTextOffset{72, -34};                         // from the right end of the number, in units
    float _moneyTextRandomOffset = 6, _moneyTextUpPos = 10; // units
    Vec2 _moneyTextRotMinMax{2, 12};                        // degrees

    std::vector<Ref<Label>> _moneyTexts;
    int _money = 0;    // before the next change
    int _curMoney = 0; // the number on the screen
};
