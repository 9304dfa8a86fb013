#pragma once
#include "GameFramework/UI/UIBase.h"
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"
#include "frontend/touch/MobileControlLayout.h"
#include <optional>

class Button;
class Label;
class Picture;
class Slider;
class Template;

// A copy of a button for thumbs, which can be dragged.
class MobileControlLayoutDrag : public Component, public PressHandler, public DragHandler {
    COMPONENT(MobileControlLayoutDrag, Component)
public:
    MobileControlLayout::Control control;

    void Show(const MobileControlLayout::Control& what);
    void ShowSelected(bool selected);
    Event<> OnSelected;

protected:
    void OnFrame() override;
    void OnPress(const PointerEvent& event) override;
    void OnRelease(const PointerEvent& event) override;
    void OnClick(const PointerEvent&) override;
    void OnDrag(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; }

private:
    Ref<Picture> _icon;
    Ref<Label> _text;
    Ref<Object> _ring;          // around the selected button
    std::optional<int> _finger; // the finger that drags the button
    bool _isTappedAgain = false;
};

// The screen on which the player moves the buttons for thumbs, and chooses how large and how clear each of them is.
class MobileControlEditor : public GameFramework::UIBase {
    COMPONENT(MobileControlEditor, UIBase)
public:
    // Ends the pause and opens the editor.
    static void OpenFromSettings();
    void Close() override;

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Select(MobileControlLayoutDrag& button);
    void ShowValues();
    // The name of the button that the selected one lies over, if both can be shown at once, or of the stick. Empty if
    // it covers nothing.
    std::string_view FindCovered() const;
    void RestoreDefaults();
    void Save();

    Ref<Object> _buttons; // the parent of the copies
    Template* _buttonTemplate = nullptr;
    Ref<Button> _restoreButton, _saveButton, _closeButton;
    Ref<Object> _settings; // of the selected button
    Ref<Button> _hideSettingsButton;
    Ref<Label> _selectedText, _hintText, _sizeText, _opacityText;
    Ref<Slider> _sizeSlider, _opacitySlider;

    std::vector<Ref<MobileControlLayoutDrag>> _copies;
    Ref<MobileControlLayoutDrag> _selected;
    std::string_view _covered; // by the selected button, when that was last told
};
