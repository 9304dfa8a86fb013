#pragma once
#include "items/Item.h"

class AudioSource;

struct RadioChannel {
    RECORD(RadioChannel)
    Ref<AudioSource> Source; // plays its music all day, as the session's clock has it
    float Frequency = 98;
};

// Plays what it is tuned to, the same moment of the same song for everybody. Who holds it tunes down and up.
class Radio : public Item {
    COMPONENT(Radio, Item)
public:
    static constexpr float Lowest = 88, Highest = 108;

    float Frequency() const { return _frequency; }
    void SetFrequency(float to); // host only

    HeldUses Uses() const override;
    void PrimaryInput(const InputContext&) override { _isLowering = true; }
    void PrimaryInputCancel(const InputContext&) override { _isLowering = false; }
    void SecondaryInput(const InputContext&) override { _isIncreasing = true; }
    void SecondaryInputCanceled(const InputContext&) override { _isIncreasing = false; }
    void OnDrop() override;

protected:
    void OnFrame() override;

private:
    void OnFrequencyChange(const float& previous, const float& next, bool asServer);
    void Tune();
    void ApplyVolume();
    static void Play(AudioSource& source, float volume);

    // ---- Template
    float _radioVol = 0.3f, _noiseVol = 0.075f;
    float _changeFrequencySpeed = 2, _frequencySpeedAcc = 3; // the longer a button is held, the faster
    std::vector<RadioChannel> _channels;
    Ref<AudioSource> _noiseSource;
    Ref<Object> _frequencyStick;
    float _dialWidth = 0.13f; // metres that it moves to the left, which is the right of who looks at it

    // ---- State
    Sync<float> _frequency{this, 9, 98, &Radio::OnFrequencyChange};
    float _localFrequency = 98; // ahead of the host, while it is tuned here
    float _heldTime = 0;
    double _nextSend = 0;
    bool _isLowering = false, _isIncreasing = false;
};
