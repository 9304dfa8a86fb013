#include "voice/VcAudioInput.h"
#include "audio/AudioManager.h"
#include "engine/input/InputActions.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerMouth.h"
#include "voice/NetVoiceProvider.h"
#include <cmath>

FIELDS(VcAudioInput, _player, _provider)

static constexpr float BaseGain = 5;      // what comes from microphones is quiet
static constexpr int SamplesPerWave = 80; // 600 Hz
static constexpr float ToneLevel = 0.2f / BaseGain;

void VcAudioInput::OnStart() {
    AudioManager::TogglePushToTalk(false); // the key may have been held when the last player went
    InputAction& talk = InputActions::Get("PushToTalk");
    talk.OnPerformed.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(true); });
    talk.OnCanceled.Add(this, [](const InputContext&) { AudioManager::TogglePushToTalk(false); });
}

static bool IsHeard() {
    VoiceInputType type = AudioManager::VoiceInputType;
    return type == VoiceInputType::Always ||
           (type == VoiceInputType::PushToTalk && AudioManager::IsHoldingPushToTalk);
}

void VcAudioInput::SendAndFilterFrame(std::span<float> samples) {
    if (!IsHeard()) samples = {};
    for (float& sample : samples) sample *= AudioManager::MicrophoneGain * BaseGain;
    _player->Mouth()->SetSamples(samples);
    _provider->SendFrame(samples);
}

void VcAudioInput::OnFrame() {
    if (!_hasTone) return;
    for (_unsent += Time::RealDelta(); _unsent >= VoiceFrame::Seconds; _unsent -= VoiceFrame::Seconds) {
        std::array<float, VoiceFrame::Samples> tone;
        for (size_t i = 0; i < tone.size(); i++)
            tone[i] = ToneLevel * std::sin(static_cast<float>(i) * 2 * Pi / SamplesPerWave);
        SendAndFilterFrame(tone);
    }
}
