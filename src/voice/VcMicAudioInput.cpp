#include "voice/VcMicAudioInput.h"
#include "audio/AudioManager.h"
#include "engine/input/InputActions.h"
#include "voice/HushVc.h"

FIELDS(VcMicAudioInput, _hushVc)

static constexpr const char* Tone = "Tone";

void VcMicAudioInput::StartLocalPlayer() {
    AudioManager::TogglePushToTalk(false); // the key may have been held when the last session ended
    InputAction& talk = InputActions::Get("PushToTalk");
    talk.OnPerformed.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(true); });
    talk.OnCanceled.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(false); });

    _mic.emplace(_hushVc->Config().samplesPerFrame);
    _mic->OnFrameReady.Add(this, &VcMicAudioInput::SendAndFilterFrame);
    _mic->SetSelectedDevice(*Micro);
    Micro->OnValueChanged.Add(this, [this](const std::string& device) { _mic->SetSelectedDevice(device); });
    if (!_mic->Devices().empty()) _mic->StartRecording();
    Reconnect();
}

Routine VcMicAudioInput::Reconnect() {
    co_await RealSeconds{1};
    while (true) {
        if (!_mic->ShouldReconnect())
            co_await NextFrame{};
        else if (_mic->StopRecording(); _mic->Devices().empty())
            co_await RealSeconds{1};
        else if (!_mic->StartRecording())
            co_await RealSeconds{4};
    }
}

void VcMicAudioInput::OnFrame() {
    if (_mic) _mic->Update();
}

void VcMicAudioInput::ToggleTone() {
    _hushVc->isSineOverrideEnabled = !_hushVc->isSineOverrideEnabled;
    if (!_hushVc->isSineOverrideEnabled) {
        _mic->Unplug(Tone);
        return _mic->StopRecording();
    }
    if (!_silence) _silence.emplace(VcConfig::SamplesPerClip);
    _mic->PlugIn(Tone, *_silence);
    _mic->StartRecording();
}
