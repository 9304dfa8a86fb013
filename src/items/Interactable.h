#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class Player;
struct LookAtPrompt;
struct PromptAction;

// Something that a player looks at and uses where it stands: people, wheels, boards, shop stands. What comes of it is
// the business of its classes. A collider on its object or below it, with the tag "Interactable", makes it known; it can
// be used while that is on the layer "Interactable".
class Interactable : public Component {
    COMPONENT(Interactable, Component)
public:
    static Interactable* Get(const Collider& collider);

    Event<Player*> OnInteract;

    Object* TextTarget() const { return _textTarget; } // what the text about it hangs on
    virtual bool InteractableWhenHoldingItem() const { return true; }
    void ToggleIsInteractable(bool to);

    // The player looks at it, or no longer.
    virtual void Hover() { SetOutline(true); }
    virtual void UnHover();
    virtual void Interact(Player* player) { OnInteract(player); }

protected:
    void OnCreate() override;
    void OnDestroy() override { HidePrompt(); }

    // What is said about it until the player looks away, on its own target.
    void ShowPrompt(LookAtPrompt prompt);
    void HidePrompt();
    // A button for what the key does.
    static PromptAction UseAction(std::string label, std::string price = {});

    bool IsHovering() const { return _isHovering; }
    void AddModelToOutline(Object* model) { _modelsToOutline.push_back(model); }

private:
    void SetOutline(bool outlined);

    std::vector<Ref<Object>>
        _modelsToOutline;    // without the collider, which would be lost from sight with them
    Ref<Object> _textTarget; // none: its own object
    bool _isHovering = false;
    std::string _promptText; // none: nothing is said
};
