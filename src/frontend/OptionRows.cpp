#include "frontend/OptionRows.h"
#include "GameFramework/UI/UiMath.h"
#include "engine/core/Format.h"
#include "engine/input/WindowEvents.h"
#include "engine/sound/SoundDevice.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TextField.h"
#include "frontend/Options.h"
#include "texts/LocalizationManager.h"
#include "voice/MicrophoneDevicesListener.h"
#include "voice/VcMicAudioInput.h"
#include <charconv>

FIELDS(OptionRow, _option, _title, _icon)
FIELDS(NumberRow, _slider, _field, _format)
FIELDS(SwitchRow, _toggle)
FIELDS(ChoiceRow, _text, _previous, _next)
FIELDS(ResolutionRow, _apply)
FIELDS(MicrophoneRow)

void OptionRow::OnCreate() {
    _title->SetText(LocalizationManager::Text(Format("Option {}", _option)));
    _icon->SetSprite(Sprite::Load(Format("GuideUI/{}Option", _option)));
}

// ---- Numbers

void NumberRow::OnCreate() {
    OptionRow::OnCreate();
    _slider->OnChanged.Add(this, [this](float value) {
        Options::Set(_option, value);
        Show();
    });
    _field->OnEnd.Add(this, [this](const std::string& text) { OnTyped(text); });
}

void NumberRow::Show() {
    float value = Options::Get(_option);
    _slider->SetValueSilently(value);
    _field->SetTextSilently(Format(_format, value));
}

void NumberRow::OnTyped(const std::string& text) {
    float value = 0;
    auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (problem == std::errc() && end == text.data() + text.size()) Options::Set(_option, value);
    Show();
}

// ---- Switches

void SwitchRow::OnCreate() {
    OptionRow::OnCreate();
    _toggle->OnChanged.Add(this, [this](bool on) { Switch(on); });
}

void SwitchRow::Show() { _toggle->SetOnSilently(IsOn()); }
bool SwitchRow::IsOn() const { return Options::Get(_option) != 0; }
void SwitchRow::Switch(bool on) { Options::Set(_option, on); }

// ---- Choices

void ChoiceRow::OnCreate() {
    OptionRow::OnCreate();
    _previous->OnClicked.Add(this, [this] { Step(-1); });
    _next->OnClicked.Add(this, [this] { Step(1); });
    WindowEvents::OnResize->Add(this, [this](int, int) { Show(); }); // the window may have another mode, too
}

void ChoiceRow::Show() {
    std::vector<std::string> choices = Choices();
    _text->SetText(choices[Chosen()]);
    for (Button* arrow : {_previous.Get(), _next.Get()}) arrow->object.SetActive(choices.size() > 1);
}

void ChoiceRow::Step(int by) {
    auto count = static_cast<int>(Choices().size());
    Choose(GameFramework::UiMath::RepeatIndex(Chosen() + by, count));
    Show();
}

std::vector<std::string> ChoiceRow::Choices() const {
    std::vector<std::string> names;
    for (float choice : Options::Choices(_option))
        names.push_back(LocalizationManager::Text(Format("Option {} {}", _option, choice)));
    return names;
}

template<class T> static int PlaceIn(const std::vector<T>& list, const T& value) {
    auto found = std::find(list.begin(), list.end(), value);
    return found == list.end() ? 0 : static_cast<int>(found - list.begin());
}

int ChoiceRow::Chosen() const { return PlaceIn(Options::Choices(_option), Options::Get(_option)); }
void ChoiceRow::Choose(int index) { Options::Set(_option, Options::Choices(_option)[index]); }

// ---- Devices

void ResolutionRow::OnCreate() {
    ChoiceRow::OnCreate();
    _apply->OnClicked.Add(this, [this] {
        Window::Resize(_resolutions[_chosen].width, _resolutions[_chosen].height);
        OnEnable(); // the screen may have refused
    });
    WindowEvents::OnResize->Add(this, [this](int, int) { OnEnable(); });
}

void ResolutionRow::OnEnable() {
    Window::Resolution now{Window::Width(), Window::Height()};
    _resolutions = Window::Resolutions();
    // The player may have drawn the window to a size of its own.
    if (std::find(_resolutions.begin(), _resolutions.end(), now) == _resolutions.end())
        _resolutions.insert(_resolutions.begin(), now);
    _chosen = _applied = PlaceIn(_resolutions, now);
    Show();
}

void ResolutionRow::Show() {
    ChoiceRow::Show();
    _apply->object.SetActive(_chosen != _applied);
}

std::vector<std::string> ResolutionRow::Choices() const {
    std::vector<std::string> names;
    for (Window::Resolution resolution : _resolutions) names.push_back(Options::NameOf(resolution));
    return names;
}

std::vector<std::string> MicrophoneRow::Choices() const {
    std::vector<std::string> names = SoundDevice::Microphones();
    return names.empty() ? std::vector{LocalizationManager::Text("NoMicrophone")} : names;
}

int MicrophoneRow::Chosen() const { return PlaceIn(Choices(), VcMicAudioInput::Micro->Value()); }
void MicrophoneRow::Choose(int index) { Options::SetMicrophone(Choices()[index]); }

Routine MicrophoneRow::WatchDevices() {
    Show();
    MicrophoneDevicesListener listener([this] { Show(); });
    while (true) {
        listener.Poll(SoundDevice::Microphones());
        co_await RealSeconds{1};
    }
}
