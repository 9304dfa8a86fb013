#pragma once
#include "engine/core/World.h"
#include "items/Interactable.h"

// The boat at the last island that sails home. Whoever has its keys ends the story with it, once no boss is about.
class EndGameInteractable : public Interactable {
    COMPONENT(EndGameInteractable, Interactable)
public:
    static inline Static<Ref<EndGameInteractable>> Instance; // while its island is there

    bool InteractableWhenHoldingItem() const override { return false; }
    void Hover() override;
    void Interact(Player* player) override;

protected:
    void OnCreate() override;
};
