#pragma once
#include "audio/AudioManager.h"

class Player;

struct AudioSequenceStep {
    RECORD(AudioSequenceStep)
    std::vector<std::string> Clips; // one of them is chosen at random
    float Timer = 0;                // seconds after the previous step
    float Volume = 1;
};

// The sounds of an action that takes a while, like loading a gun. The component that does it has a field of this type:
//     "_reloadAudioSeq": {"Steps": [{"Clips": ["MagazineOut"]}, {"Clips": ["MagazineIn"], "Timer": 0.6}]}
struct AudioSequence {
    RECORD(AudioSequence)
    std::vector<AudioSequenceStep> Steps;
    AudioDistance Distance = AudioDistance::VeryShort;
    float Volume = 1;
};

// Also reads the older form, in which Clips, Timers and Volumes are three lists, each with one entry for a step.
template<> struct ValueTraits<AudioSequence> {
    static bool Read(AudioSequence& value, const Json& json, ReadContext& context);
    static void Write(const AudioSequence& value, JsonWriter& writer);
};

// Plays the steps one after the other, at most one in each frame, until the sequence ends or its owner is gone.
class AudioSequenceManager : public Component {
    COMPONENT(AudioSequenceManager, Component)
public:
    static void PlayPlayerSequence(const AudioSequence& sequence, Player* player, Object* caller);
    static void CancelAllActiveSequencesFromOwner(const Object* owner);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct ActiveSequence {
        AudioSequence sequence;
        Ref<Player> player;
        Ref<Object> caller;
        size_t next = 0;
        float timer = 0; // seconds left before the next step
    };
    static bool Advance(ActiveSequence& active); // returns false when the sequence has ended

    static inline Static<Ref<AudioSequenceManager>> _instance;
    std::vector<ActiveSequence> _activeSequences;
};
