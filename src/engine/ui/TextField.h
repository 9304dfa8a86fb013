#pragma once
#include "engine/input/TextInput.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

ENUM(TextFieldKind, Any, Whole, Decimal)

// A line of text that the player can write.
class TextField : public Control, public TextReader, public DragHandler {
    COMPONENT(TextField, Control)
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text); // raises OnChanged if the text is new
    void SetTextSilently(std::string text);

    // An active field has the keyboard. A tap on the field activates it; so does a gamepad's button while it has the
    // focus. The next press of that button is like Enter.
    bool IsActive() const { return _isActive; }
    void Activate();
    void Deactivate();
    void SelectAll(); // what the player types next replaces the text

    Event<const std::string&> OnChanged;
    Event<const std::string&> OnSubmit; // when the player presses Enter
    Event<const std::string&> OnEnd;    // whenever the field loses the keyboard

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnUse() override { Activate(); }
    void OnKeyUse() override;
    void OnDisable() override;
    void OnFocus(bool focused) override;
    void OnPress(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool TakesDrags() const override { return _kind == TextFieldKind::Any; } // a number is selected whole
    void OnText(std::string_view text) override;
    void OnComposition(std::string_view text, int caret) override;
    void OnKey(Key key, bool shift, bool control) override;

private:
    bool Accepts(uint32_t character) const;
    void Replace(size_t from, size_t to, std::string_view text);
    void MoveCaret(size_t to, bool selects);
    void Submit();
    void Refresh();
    void ScrollTo(float scroll);
    size_t OffsetAt(const PointerEvent& event);

    std::string _text;
    TextFieldKind _kind = TextFieldKind::Any;
    int _maxLength = 0; // characters; 0 for no limit
    Ref<Label> _label, _placeholder;

    bool _isActive = false;
    Vec2 _labelPlace; // the label's place if the whole text fits
    float _scroll = 0;
    std::string _composition;
    size_t _caret = 0, _anchor = 0; // in bytes; the text between them is selected
    Ref<Graphic> _caretMark, _selection;
    double _shownSince = 0;
};
