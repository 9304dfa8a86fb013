#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class Player;
struct LookAtPrompt;
struct PromptAction;

// Something that a player looks at and uses where it stands: people, wheels, boards, shop stands. Its classes say what
// happens then. Players find it by a collider with the tag "Interactable", on its object or below, and can use it while
// the collider is on the layer "Interactable".
class Interactable : public Component {
    COMPONENT(Interactable, Component)
public:
    static Interactable* Get(const Collider& collider);

    Event<Player*> OnInteract;

    Object* TextTarget() const { return _textTarget; } // what the text on the screen is about
    virtual bool InteractableWhenHoldingItem() const { return true; }
    void ToggleIsInteractable(bool to);

    // The player looks at it (in each frame), or looks away.
    virtual void Hover() { SetOutline(true); }
    virtual void UnHover();
    virtual void Interact(Player* player) { OnInteract(player); }
    bool IsHovering() const { return _isHovering; }

protected:
    void OnCreate() override;
    void OnDestroy() override { HidePrompt(); }

    // What the screen says about this thing until the player looks away. Shown again, it replaces the former text.
    void ShowPrompt(LookAtPrompt prompt);
    void HidePrompt();
    // A button that does the same as the key to interact.
    static PromptAction UseAction(std::string label, std::string price = {});

    void AddModelToOutline(Object* model) { _modelsToOutline.push_back(model); }

private:
    void SetOutline(bool outlined);

    std::vector<Ref<Object>> _modelsToOutline; // not the collider's object, since outlines change the layer
    Ref<Object> _textTarget;                   // none: the interactable's own object
    bool _isHovering = false;
};
