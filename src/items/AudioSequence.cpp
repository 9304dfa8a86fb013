#include "items/AudioSequence.h"
#include "GameFramework/Chance.h"
#include "GameFramework/Setter.h"
#include "engine/scene/Time.h"
#include "player/Player.h"

namespace {
struct StoredSequence : AudioSequence {
    RECORD(StoredSequence)
    std::vector<std::string> Clips;
    std::vector<float> Timers, Volumes;

    void MigrateLegacyData() {
        for (size_t i = 0; Steps.size() == i && i < Clips.size(); i++)
            Steps.push_back(
                {{Clips[i]}, i < Timers.size() ? Timers[i] : 0, i < Volumes.size() ? Volumes[i] : 1});
    }
};
} // namespace

FIELDS(AudioSequenceStep, Clips, Timer, Volume)
FIELDS(AudioSequence, Steps, Distance, Volume)
FIELDS(StoredSequence, Steps, Distance, Volume, Clips, Timers, Volumes)
FIELDS(AudioSequenceManager)

bool ValueTraits<AudioSequence>::Read(AudioSequence& value, const Json& json, ReadContext& context) {
    StoredSequence stored{value};
    bool isRead = StoredSequence::TypeInfo.Read(&stored, json, context);
    stored.MigrateLegacyData();
    value = stored;
    return isRead;
}

void ValueTraits<AudioSequence>::Write(const AudioSequence& value, JsonWriter& writer) {
    AudioSequence::TypeInfo.Write(&value, writer);
}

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
                                     sequence.Distance, sequence.Volume * step.Volume);
    }
    if (active.next == sequence.Steps.size()) return false;
    active.timer = sequence.Steps[active.next].Timer;
    return true;
}
