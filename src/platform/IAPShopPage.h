#pragma once
#include "engine/scene/Component.h"

class IAPPayItem;
class Label;
class Template;

// The page of the shop that sells gold and gems. What costs money is listed only if the player can pay with money.
class IAPShopPage : public Component {
    COMPONENT(IAPShopPage, Component)
protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    Template* _rowTemplate = nullptr;
    Ref<Object> _rows;
    std::vector<Ref<IAPPayItem>> _items;
    Ref<Label> _goldText, _gemText;
    int _shownGold = -1, _shownGems = -1;
};
