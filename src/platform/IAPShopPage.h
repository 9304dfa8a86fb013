#pragma once
#include "engine/scene/Component.h"

class Label;
class Template;

// The page of the shop where gold and gems come from. What costs money is only there when it can be paid.
class IAPShopPage : public Component {
    COMPONENT(IAPShopPage, Component)
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Template* _rowTemplate = nullptr;
    Ref<Object> _rows;
    Ref<Label> _goldText, _gemText;
    int _shownGold = -1, _shownGems = -1;
};
