#pragma once
#include "items/Interactable.h"

class MeshRenderer;
class NPC;
class NPCQuest;

// The reward in an islander's hand: whoever takes it has it.
class QuestInteractable : public Interactable {
    COMPONENT(QuestInteractable, Interactable)
public:
    void SetQuest(const NPCQuest* quest); // none: the hand is empty

    void Hover() override;
    void Interact(Player* player) override;

private:
    Ref<NPC> _npc;
    Ref<MeshRenderer> _meshToUpdate;
    const NPCQuest* _quest = nullptr;
};
