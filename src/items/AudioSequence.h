#pragma once
#include "audio/AudioManager.h"

class Player;

struct AudioSequenceStep {
    RECORD(AudioSequenceStep)
    std::vector<std::string> Clips; // one of them, by chance
    float Timer = 0;                // seconds after the step before
    float Volume = 1;
};

// The sounds of something that takes a while, like loading a gun. Whoever does it has this as a field:
//     "_reloadAudioSeq": {"Steps": [{"Clips": ["MagazineOut"]}, {"Clips": ["MagazineIn"], "Timer": 0.6}]}
struct AudioSequence {
    RECORD(AudioSequence)
    std::vector<AudioSequenceStep> Steps;
    AudioDistance Distance = AudioDistance::VeryShort;
    float Volume = 1;
};

// Plays the steps in turn, one a frame at most, until they or their owner end.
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
    static bool Advance(ActiveSequence& active); // false when it has ended

    static inline Static<Ref<AudioSequenceManager>> _instance;
    std::vector<ActiveSequence> _activeSequences;
};
