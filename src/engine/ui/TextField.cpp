#include "engine/ui/TextField.h"
#include "engine/core/Utf8.h"
#include "engine/input/Clipboard.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Time.h"
#include "engine/ui/Picture.h"

FIELDS(TextField, _text, _kind, _maxLength, _label, _placeholder)

static constexpr Color SelectionColor{0.35f, 0.65f, 0.9f, 0.5f};
static constexpr float CaretWidth = 2;

static size_t NextCharacter(std::string_view text, size_t at) {
    std::string_view rest = text.substr(std::min(at, text.size()));
    TakeUtf8(rest);
    return text.size() - rest.size();
}

static size_t PreviousCharacter(std::string_view text, size_t at) {
    while (at > 0 && (static_cast<unsigned char>(text[--at]) & 0xC0) == 0x80) {
    }
    return at;
}

static size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); count++) TakeUtf8(text);
    return count;
}

void TextField::OnEnable() {
    Control::OnEnable();
    if (!_label) _label = object.GetInChildren<Label>();
    if (!_label || _caretMark) return;
    _labelPlace = _label->GetRect().Position();
    auto add = [&](const char* name, Color color) {
        Object* mark = Object::Create(name, &_label->object);
        auto* picture = mark->Add<Picture>();
        picture->SetColor(color);
        picture->SetTakesPointer(false);
        ScreenRect::Of(*mark).SetAnchor({0, 0});
        ScreenRect::Of(*mark).SetPivot({0, 0});
        mark->SetActive(false);
        return picture;
    };
    _selection = add("Selection", SelectionColor);
    _caretMark = add("Caret", _label->GetColor() * _label->Style().color);
    Refresh();
}

// ---- The text

void TextField::SetTextSilently(std::string text) {
    _text = std::move(text);
    _caret = _anchor = _text.size();
    Refresh();
}

void TextField::SetText(std::string text) {
    if (text == _text) return;
    SetTextSilently(std::move(text));
    OnChanged(_text);
}

bool TextField::Accepts(uint32_t character) const {
    if (character < 0x20 || character == 0x7F) return false;
    if (_kind == TextFieldKind::Any) return true;
    return (character >= '0' && character <= '9') || character == '-' ||
           (_kind == TextFieldKind::Decimal && character == '.');
}

void TextField::Replace(size_t from, size_t to, std::string_view text) {
    std::string accepted, before = _text;
    size_t room =
        _maxLength > 0
            ? _maxLength - std::min<size_t>(_maxLength, CountCharacters(_text) -
                                                            CountCharacters(_text.substr(from, to - from)))
            : SIZE_MAX;
    while (!text.empty() && room > 0) {
        uint32_t character = TakeUtf8(text);
        bool isPoint = character == ',' || character == U'。'; // on some keyboards
        if (_kind == TextFieldKind::Decimal && isPoint) character = '.';
        if (!Accepts(character)) continue;
        AppendUtf8(accepted, character);
        room--;
    }
    _text.replace(from, to - from, accepted);
    _caret = _anchor = from + accepted.size();
    Refresh();
    if (_text != before) OnChanged(_text);
}

void TextField::OnText(std::string_view text) {
    _composition.clear();
    Replace(std::min(_caret, _anchor), std::max(_caret, _anchor), text);
}

void TextField::OnComposition(std::string_view text, int) {
    _composition = text;
    Refresh();
}

void TextField::MoveCaret(size_t to, bool selects) {
    _caret = to;
    if (!selects) _anchor = to;
    Refresh();
}

void TextField::SelectAll() {
    _anchor = 0;
    MoveCaret(_text.size(), true);
}

void TextField::OnKey(Key key, bool shift, bool control) {
    size_t first = std::min(_caret, _anchor), last = std::max(_caret, _anchor);
    if (key == Key("backspace")) {
        Replace(first == last ? PreviousCharacter(_text, first) : first, last, "");
    } else if (key == Key("delete")) {
        Replace(first, first == last ? NextCharacter(_text, last) : last, "");
    } else if (key == Key("leftArrow")) {
        MoveCaret(PreviousCharacter(_text, _caret), shift);
    } else if (key == Key("rightArrow")) {
        MoveCaret(NextCharacter(_text, _caret), shift);
    } else if (key == Key("home") || key == Key("upArrow")) {
        MoveCaret(0, shift);
    } else if (key == Key("end") || key == Key("downArrow")) {
        MoveCaret(_text.size(), shift);
    } else if (key == Key("a") && control) {
        SelectAll();
    } else if ((key == Key("c") || key == Key("x")) && control) {
        Clipboard::Set(_text.substr(first, last - first));
        if (key == Key("x")) Replace(first, last, "");
    } else if (key == Key("v") && control) {
        Replace(first, last, Clipboard::Get());
    } else if (key == Key("enter") || key == Key("numpadEnter")) {
        Submit();
    } else if (key == Key("escape")) {
        Deactivate();
    }
}

// An active field gets the Enter key by itself.
void TextField::OnKeyUse() {
    if (!_isActive) return Use();
    if (RawInput::Style() == InputStyle::Gamepad) Submit();
}

void TextField::Submit() {
    OnSubmit(_text);
    Deactivate();
}

// ---- The keyboard

void TextField::Activate() {
    if (_isActive || !IsInteractable()) return;
    Focus(this);
    _isActive = true;
    TextInput::Begin(this);
    Refresh();
}

void TextField::Deactivate() {
    if (!_isActive) return;
    _isActive = false;
    _composition.clear();
    TextInput::End(this);
    Refresh();
    OnEnd(_text);
}

void TextField::OnFocus(bool focused) {
    if (!focused) Deactivate();
}

void TextField::OnDisable() {
    Deactivate();
    Control::OnDisable();
}

size_t TextField::OffsetAt(const PointerEvent& event) {
    Vec2 local;
    if (!_label || !_label->GetRect().ToLocal(event.position, local)) return _text.size();
    return std::min(_label->Laid().OffsetAt(local - _label->GetRect().Area().min), _text.size());
}

void TextField::OnPress(const PointerEvent& event) {
    Control::OnPress(event);
    Activate();
    if (!_isActive) return;
    if (_kind != TextFieldKind::Any) return SelectAll(); // who taps a number wants to type another one
    MoveCaret(OffsetAt(event), false);
}

// What is typed next replaces the selected letters. A thumb selects none, because it slips while it taps.
void TextField::OnDrag(const PointerEvent& event) {
    if (_isActive && event.finger < 0) MoveCaret(OffsetAt(event), true);
}

// ---- The look

void TextField::Refresh() {
    if (!_label || !_caretMark) return;
    std::string shown = _text;
    shown.insert(_caret, _composition);
    TextStyle style = _label->Style();
    if (style.markup) { // people see the text as they typed it
        style.markup = false;
        _label->SetStyle(style);
    }
    _label->SetText(shown);
    if (_placeholder) _placeholder->object.SetActive(shown.empty());
    _shownSince = Time::Real();
    _caretMark->object.SetActive(_isActive);
    _selection->object.SetActive(_isActive && _caret != _anchor);
    if (!_isActive) {
        ScrollTo(0);
        return;
    }

    const TextLayout& layout = _label->Laid();
    auto place = [](Graphic& mark, const Rect& area) {
        mark.GetRect().SetSizeDelta(area.Size());
        mark.GetRect().SetPosition(area.min);
    };
    Rect caret = layout.Caret(_caret + _composition.size());
    caret.max.x += CaretWidth;
    ScrollTo(std::min(std::max(_scroll, caret.max.x - _label->GetRect().Size().x), caret.min.x));
    place(*_caretMark, caret);
    std::vector<Rect> areas;
    layout.Select(std::min(_caret, _anchor), std::max(_caret, _anchor), areas);
    if (!areas.empty()) place(*_selection, areas.front());
    auto corners = _caretMark->GetRect().Corners();
    TextInput::SetPlace({corners[0].x, corners[0].y},
                        {corners[2].x - corners[0].x, corners[2].y - corners[0].y});
}

// Moves a long text so that its caret is visible; a mask around the field hides the rest.
void TextField::ScrollTo(float scroll) {
    _scroll = scroll;
    _label->GetRect().SetPosition(_labelPlace - Vec2{scroll, 0});
}

void TextField::OnFrame() {
    if (!_isActive || !_caretMark) return;
    auto blinks = static_cast<int64_t>((Time::Real() - _shownSince) * 2);
    _caretMark->object.SetActive(blinks % 2 == 0);
}
