#pragma once
#include "engine/scene/Component.h"
#include "hud/LookAtPrompt.h"

class DripText;
class InventoryMeshIcon;
class Label;
class PromptButton;
class Renderer;
class ScreenRect;

// What the player looks at: a card with its name floats above it. A finger on the card does the first thing that can be
// done with it, like the button to interact; beside the middle of the view stands what else there is, and what it costs.
class ItemUI : public Component {
    COMPONENT(ItemUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

    void SetLookAtText(const LookAtPrompt& prompt);
    // The same thing has something new to say.
    void UpdateLookAtText(const std::string& text);
    void SetLookAtColor(Color color);
    // Unless something else is looked at by now.
    void HideLookAtText(const std::string& text);
    void ForceHideLookAtText();
    std::string_view FirstAction() const;

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    void Do(size_t action);
    void HideAdverts();
    void PlaceCard();

    Ref<ScreenRect> _card;
    Ref<Label> _lookingAtText;
    Ref<DripText> _dripText;
    Ref<Object> _picture;
    Ref<Object> _interactionButtons;

    Ref<InventoryMeshIcon> _icon;
    std::vector<Ref<PromptButton>> _buttons;
    LookAtPrompt _shown;
    std::vector<Ref<Renderer>> _renderers; // of the target
    bool _isShowing = false;
    float _shownFor = 0, _nextPicture = 0; // seconds
};
