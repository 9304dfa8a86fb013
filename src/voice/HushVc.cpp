#include "voice/HushVc.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "voice/NetVoiceProvider.h"
#include "voice/VcAudioInput.h"
#include "voice/VcAudioOutput.h"
#include <cmath>

FIELDS(HushVc, _audioInput, _audioOutput, _config, isEchoEnabled, isSineOverrideEnabled,
       _maxCodecMilliseconds, _allowMultipleCodecWarningsPerFrame, isDeafened, isInputMuted, isOutputMuted,
       isSpeaking)

static constexpr float ToneLevel = 0.2f;
static constexpr int SamplesPerWave = 80; // 600 Hz

void HushVc::StartClient(NetVoiceProvider& netProvider, bool isLocalPlayer) {
    if (_netProvider == &netProvider) return LogInfo("netprovider already set");
    if (!_config.samplesPerFrame) return; // an error in the template, which has already been logged
    _netProvider = &netProvider;
    _isLocalPlayer = isLocalPlayer;
    _decoder.emplace(_config);
    _jitter.emplace(_config);
    if (!isLocalPlayer) return;
    _encoder.emplace(_config);
    _audioInput->OnFrameReady.Add(this, &HushVc::SendFrame);
    _audioInput->StartLocalPlayer();
}

void HushVc::StopClient() {
    if (_isLocalPlayer) _audioInput->OnFrameReady.Remove(this);
    _netProvider = nullptr;
    _encoder.reset();
    _decoder.reset();
}

// ---- The speaker

void HushVc::SendFrame(int index, std::span<float> samples) {
    if (isSineOverrideEnabled)
        for (size_t i = 0; i < samples.size(); i++)
            samples[i] = ToneLevel * std::sin(static_cast<float>(i) * 2 * Pi / SamplesPerWave);
    isSpeaking = !samples.empty();

    // Silent frames are sent too, so that listeners can count the frames without gaps.
    bool isHeard = !isDeafened && !isInputMuted;
    std::span<const uint8_t> packet;
    if (!samples.empty() && (isHeard || isEchoEnabled)) packet = Encode(samples);
    if (isEchoEnabled) ReceiveFrame(index, Time::Real(), 0, packet);
    _netProvider->RelayFrame(index, Time::Real(), isHeard ? packet : std::span<const uint8_t>());
}

// ---- The listeners

bool HushVc::CannotSpeak() const { return NetVoiceProvider::IsLocalPlayerDeafened() || isOutputMuted; }

void HushVc::ReceiveFrame(int index, double timestamp, float additionalLatency,
                          std::span<const uint8_t> data) {
    if (!_decoder) return;
    float latency =
        _config.secondsPerFrame * _config.outputMinBufferSize + Time::RealDelta() + additionalLatency;
    if (!_isLocalPlayer) {
        latency += _jitter->Update(timestamp, Time::Real());
        isSpeaking = !data.empty();
    }
    std::span<float> samples;
    if (!data.empty() && (ShouldLocalEcho() || !CannotSpeak())) samples = Decode(data);
    _audioOutput->ReceiveAndFilterFrame(index, samples, latency);
}

// ---- The codec

std::span<const uint8_t> HushVc::Encode(std::span<const float> samples) {
    bool hasRunBefore = _encoder->HasEncodedYet();
    _codecStopwatch->Start();
    std::span<const uint8_t> packet = _encoder->EncodeFrame(samples);
    StopCodecTime(hasRunBefore);
    return packet;
}

std::span<float> HushVc::Decode(std::span<const uint8_t> data) {
    bool hasRunBefore = _decoder->HasDecodedYet();
    _codecStopwatch->Start();
    std::span<float> samples = _decoder->DecodeFrame(data);
    StopCodecTime(hasRunBefore);
    return samples;
}

void HushVc::StopCodecTime(bool hasRunBefore) {
    // The first call is slow and says nothing about the later ones.
    if (!hasRunBefore) return _codecStopwatch->Reset();
    _codecStopwatch->Stop(_maxCodecMilliseconds, "The voice codec exceeded its time budget this frame.",
                          _allowMultipleCodecWarningsPerFrame);
}
