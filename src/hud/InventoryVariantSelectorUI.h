#pragma once
#include "engine/scene/Component.h"

class InventoryMeshIcon;
class Item;
class Template;

// A column of pictures above a slot, of which one can be chosen: the baits that the player could put on the hook, or the
// skins that he has won for what is in his hands.
class InventoryVariantSelectorUI : public Component {
    COMPONENT(InventoryVariantSelectorUI, Component)
public:
    void ToggleBaitChoices();
    void ToggleSkinChoices();
    static bool HasSkinChoices(const Item& item);
    void CloseChoices();

protected:
    void OnDisable() override { CloseChoices(); }

private:
    InventoryMeshIcon* AddChoice(bool selected, const std::string& amount, std::function<void()> choose);

    Template* _choiceTemplate = nullptr;
    std::vector<Ref<Object>> _choiceObjects;
};
