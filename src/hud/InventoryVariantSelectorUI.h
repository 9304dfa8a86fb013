#pragma once
#include "engine/scene/Component.h"

class InventoryMeshIcon;
class Template;

// A column of pictures above a slot, of which one can be chosen: the baits that the player could put on the hook.
class InventoryVariantSelectorUI : public Component {
    COMPONENT(InventoryVariantSelectorUI, Component)
public:
    void ToggleBaitChoices();
    void CloseChoices();

protected:
    void OnDisable() override { CloseChoices(); }

private:
    InventoryMeshIcon* AddChoice(bool selected, const std::string& amount, std::function<void()> choose);

    Template* _choiceTemplate = nullptr;
    std::vector<Ref<Object>> _choiceObjects;
};
