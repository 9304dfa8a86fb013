#include "frontend/touch/MobileControlEditor.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/UIManager.h"
#include "core/GameInfo.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "frontend/MainMenuManager.h"
#include "frontend/PauseManager.h"
#include "player/Player.h"
#include "player/PlayerDying.h"
#include "player/PlayerUI.h"
#include "texts/LocalizationManager.h"
#include <cmath>

using GameFramework::UIManager;

FIELDS(MobileControlLayoutDrag, _icon, _text, _ring)
FIELDS(MobileControlEditor, _buttons, _buttonTemplate, _restoreButton, _saveButton, _closeButton, _settings,
       _hideSettingsButton, _selectedText, _hintText, _sizeText, _opacityText, _sizeSlider, _opacitySlider)

// ---- A copy of a button

void MobileControlLayoutDrag::Show(const MobileControlLayout::Control& what) {
    control = what;
    const ScreenRect& original = *control.button;
    ScreenRect& copy = ScreenRect::Of(object);
    copy.SetAnchors(original.AnchorMin(), original.AnchorMax());
    copy.SetSize(original.Size());
    object.SetName(Format("Edit {}", control.setting.id));
    _icon->SetSprite(Sprite::Load(Format("GuideUI/{}Icon", control.use)));
    _text->SetText(LocalizationManager::Text(control.use == "Attack" ? control.use : control.label));
}

void MobileControlLayoutDrag::ShowSelected(bool selected) { _ring->SetActive(selected); }

void MobileControlLayoutDrag::OnFrame() { control.Place(ScreenRect::Of(object)); }

void MobileControlLayoutDrag::OnPress(const PointerEvent& event) {
    if (_finger) return;
    _finger = event.finger;
    _isTappedAgain = _ring->IsActive();
    OnSelected();
}

// Some buttons have the same place, because they are never shown together: another tap brings out the lower one.
void MobileControlLayoutDrag::OnClick(const PointerEvent&) {
    if (_isTappedAgain) object.SetSiblingIndex(0);
}

void MobileControlLayoutDrag::OnRelease(const PointerEvent& event) {
    if (event.finger == _finger) _finger.reset();
}

void MobileControlLayoutDrag::OnDrag(const PointerEvent& event) {
    if (event.finger != _finger) return;
    ScreenRect& copy = ScreenRect::Of(object);
    object.SetPosition(object.Position() + Vec3{event.delta.x, event.delta.y, 0});
    control.TakeOffset(copy);
    control.Place(copy); // keeps the button within the screen
    control.TakeOffset(copy);
}

// ---- The screen

static bool CanPlay() {
    const Player* player = *Player::LocalPlayer;
    return MobileControlLayout::Instance && player && !player->Dying()->IsDead() &&
           !MainMenuManager::IsInMenu;
}

void MobileControlEditor::OpenFromSettings() {
    if (!CanPlay()) return;
    PauseManager::TogglePause(false);
    UIManager::Open<MobileControlEditor>();
}

void MobileControlEditor::OnCreate() {
    _restoreButton->OnClicked.Add(this, &MobileControlEditor::RestoreDefaults);
    _saveButton->OnClicked.Add(this, &MobileControlEditor::Save);
    SetCloseBtn(*_closeButton);
    _hideSettingsButton->OnClicked.Add(this, [this] { _settings->SetActive(false); });
    _sizeSlider->SetRange(MobileControlLayout::SizeRange.x, MobileControlLayout::SizeRange.y);
    _opacitySlider->SetRange(MobileControlLayout::OpacityRange.x, MobileControlLayout::OpacityRange.y);
    _sizeSlider->OnChanged.Add(this, [this](float value) {
        _selected->control.setting.size = value;
        ShowValues();
    });
    _opacitySlider->OnChanged.Add(this, [this](float value) {
        _selected->control.setting.opacity = value;
        ShowValues();
    });

    MobileControlLayout& layout = **MobileControlLayout::Instance;
    for (const MobileControlLayout::Control& control : layout.Controls()) {
        auto* copy = Instantiate(_buttonTemplate, _buttons)->Get<MobileControlLayoutDrag>();
        copy->Show(control);
        copy->OnSelected.Add(this, [this, copy] { Select(*copy); });
        _copies.push_back(copy);
    }
    Select(*_copies.back());
    layout.Hide();
}

void MobileControlEditor::Select(MobileControlLayoutDrag& button) {
    if (_selected) _selected->ShowSelected(false);
    _selected = &button;
    button.ShowSelected(true);
    _settings->SetActive(true);
    _selectedText->SetText(LocalizationManager::Text(button.control.label));
    ShowValues();
}

void MobileControlEditor::ShowValues() {
    auto show = [](Slider& slider, Label& text, float value) {
        slider.SetValueSilently(value);
        text.SetText(Format("{}%", std::lrint(value * 100)));
    };
    const MobileControlLayout::Setting& setting = _selected->control.setting;
    show(*_sizeSlider, *_sizeText, setting.size);
    show(*_opacitySlider, *_opacityText, setting.opacity);
}

void MobileControlEditor::RestoreDefaults() {
    for (const Ref<MobileControlLayoutDrag>& copy : _copies)
        copy->control.setting = {.id = copy->control.setting.id};
    ShowValues();
}

static bool AreTogether(const std::string& one, const std::string& other) {
    auto isForHeldThing = [](const std::string& id) {
        return id == "AimButton" || id == "SecondaryActionButton";
    };
    return !isForHeldThing(one) || !isForHeldThing(other); // a gun or a rod
}

std::string_view MobileControlEditor::FindCovered() const {
    auto covers = [this](Object& other) {
        auto radius = [](Object& round) {
            auto corners = ScreenRect::Of(round).Corners();
            return (corners[2].x - corners[0].x) / 2;
        };
        return Distance(other.Position(), _selected->object.Position()) <
               radius(other) + radius(_selected->object);
    };
    for (const Ref<MobileControlLayoutDrag>& other : _copies)
        if (other != _selected && AreTogether(other->control.setting.id, _selected->control.setting.id) &&
            covers(other->object))
            return other->control.label;
    return covers(MobileControlLayout::Instance->Stick()) ? "Stick" : "";
}

void MobileControlEditor::OnLateFrame() {
    if (!CanPlay() || PauseManager::IsPaused) return UIManager::Close(this);
    std::string_view covered = FindCovered();
    if (covered == std::exchange(_covered, covered)) return;
    _hintText->SetColor(covered.empty() ? OceanUI::Ink : GameInfo::Instance->RedColor);
    _hintText->SetText(covered.empty() ? LocalizationManager::Text("TouchLayoutDrag")
                                       : Format(LocalizationManager::Text("TouchLayoutCovers"),
                                                LocalizationManager::Text(covered)));
}

void MobileControlEditor::Save() {
    std::vector<MobileControlLayout::Control> controls;
    for (const Ref<MobileControlLayoutDrag>& copy : _copies) controls.push_back(copy->control);
    MobileControlLayout::Instance->Save(controls);
    PlayerUI::ShowToast(LocalizationManager::Text("TouchLayoutSaved"));
    UIManager::Close(this);
}

void MobileControlEditor::Close() {
    UIBase::Close();
    if (MobileControlLayout::Instance) MobileControlLayout::Instance->Apply();
    Destroy(&object); // the next editor copies the buttons as they are then
}
