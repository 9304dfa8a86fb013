#pragma once
#include "items/Interactable.h"

class NPC;

// Who looks at an islander can talk to it, and give it what is in his hands if it is wanted.
class NPCInteractable : public Interactable {
    COMPONENT(NPCInteractable, Interactable)
public:
    NPC* Npc() const;
    // While what has just been said is read.
    void HideInteractionButtonsTemporarily();

    void Hover() override;
    void UnHover() override;

protected:
    void OnCreate() override;

private:
    Ref<NPC> _npc;
    bool _isShowing = false, _showsFeedButton = false;
    double _interactionButtonsHiddenUntil = 0; // real time
};
