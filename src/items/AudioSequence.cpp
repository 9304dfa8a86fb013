#include "items/AudioSequence.h"
#include "GameFramework/Chance.h"
#include "GameFramework/Setter.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

FIELDS(AudioSequenceStep, Clips, Timer, Volume)
FIELDS(AudioSequence, Steps, Distance, Volume)
FIELDS(AudioSequenceManager)

void AudioSequenceManager::OnCreate() { Setter::SetSingleInstance(_instance, this); }

void AudioSequenceManager::PlayPlayerSequence(const AudioSequence& sequence, Player* player, Object* caller) {
    if (_instance && !sequence.Steps.empty())
        _instance->_activeSequences.push_back({sequence, player, caller, 0, sequence.Steps[0].Timer});
}

void AudioSequenceManager::CancelAllActiveSequencesFromOwner(const Object* owner) {
    if (_instance)
        std::erase_if(_instance->_activeSequences,
                      [owner](const ActiveSequence& active) { return active.caller == owner; });
}

void AudioSequenceManager::OnFrame() {
    std::erase_if(_activeSequences, [](ActiveSequence& active) { return !Advance(active); });
}

bool AudioSequenceManager::Advance(ActiveSequence& active) {
    active.timer -= Time::Delta();
    if (active.timer > 0) return true;
    if (!active.player || !active.caller) return false;
    const AudioSequence& sequence = active.sequence;
    const AudioSequenceStep& step = sequence.Steps[active.next++];
    if (!step.Clips.empty()) {
        int clip = Chance->Int(0, static_cast<int>(step.Clips.size()));
        AudioManager::PlayPlayerClip(step.Clips[static_cast<size_t>(clip)], active.player, false,
                                     sequence.Distance, sequence.Volume * step.Volume, 0.1f);
    }
    if (active.next == sequence.Steps.size()) return false;
    active.timer = sequence.Steps[active.next].Timer;
    return true;
}
