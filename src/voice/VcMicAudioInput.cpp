#include "voice/VcMicAudioInput.h"
#include "audio/AudioManager.h"
#include "engine/input/InputActions.h"
#include "voice/HushVc.h"

FIELDS(VcMicAudioInput, _hushVc)

void VcMicAudioInput::StartLocalPlayer() {
    AudioManager::TogglePushToTalk(false); // the key may have been held when the last session ended
    InputAction& talk = InputActions::Get("PushToTalk");
    talk.OnPerformed.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(true); });
    talk.OnCanceled.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(false); });

    _mic.emplace(_hushVc->Config().samplesPerFrame);
    _mic->OnFrameReady.Add(this, &VcMicAudioInput::SendAndFilterFrame);
    _mic->StartRecording();
}

void VcMicAudioInput::OnFrame() {
    if (_mic) _mic->Update();
}

void VcMicAudioInput::ToggleTone() {
    _hushVc->isSineOverrideEnabled = !_hushVc->isSineOverrideEnabled;
    if (!_hushVc->isSineOverrideEnabled) return _mic->StopRecording();
    if (!_silence) _silence.emplace(VcConfig::SamplesPerClip);
    _mic->Record(*_silence);
}
