#pragma once
#include <string>
#include <string_view>
#include <vector>

// Everything that the player hears together; AudioSource plays the single sounds. Without a sound card, sounds go on
// but nobody hears them.
class Mixer {
public:
    // Plays on the sound card from now on, as soon as there is one.
    static void OpenDevice();
    // Counts how often the sound card has run out of samples.
    static int Gaps();

    // How loud a group of sounds is, in decibels: 0 leaves it as it is, -80 silences it. See SoundGroup.h.
    static float Level(std::string_view group);
    static void SetLevel(std::string_view group, float decibels);
    // How loud the group's loudest sound is where the listener stands, as a factor.
    static float Heard(std::string_view group);
    // How much of the group's high tones is lost, as behind a wall: 0 for none, 1 for most.
    static void SetDullness(std::string_view group, float to);

    // Saves everything that is heard in the next seconds as a WAV file. Without a sound card, these are seconds of game
    // time.
    static bool Record(const std::string& path, float seconds);
    static bool IsRecording();
};
