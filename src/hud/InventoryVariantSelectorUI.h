#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class InventoryMeshIcon;
class Item;
class Template;

// Pictures above a slot, of which one can be chosen: the baits that the player could put on the hook, or the skins that he
// has won for what is in his hands. Only one such list is open.
class InventoryVariantSelectorUI : public Component {
    COMPONENT(InventoryVariantSelectorUI, Component)
public:
    void ToggleBaitChoices();
    void ToggleSkinChoices();
    static bool HasSkinChoices(const Item& item);
    void CloseChoices();

protected:
    void OnFrame() override;
    void OnDisable() override { CloseChoices(); }

private:
    bool CloseOpenList(); // true when it was this one
    InventoryMeshIcon* AddChoice(bool selected, const std::string& amount, std::function<void()> choose);

    static inline SessionStatic<Ref<InventoryVariantSelectorUI>> _opened; // the last one

    Template* _choiceTemplate = nullptr;
    std::vector<Ref<Object>> _choiceObjects;
};
