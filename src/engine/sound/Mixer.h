#pragma once
#include <string>
#include <string_view>
#include <vector>

// What is heard as a whole; AudioSource makes the single sounds. Without a sound card everything goes on unheard.
class Mixer {
public:
    // Plays on the sound card from now on, if there is one, and again whenever it comes back.
    static void OpenDevice();
    // How often the card ran out of samples so far.
    static int Gaps();

    // How loud a group of sounds is, in decibels: 0 leaves it as it is, -80 silences it. See SoundGroup.h.
    static float Level(std::string_view group);
    static void SetLevel(std::string_view group, float decibels);

    // Saves the next seconds of what is heard as a WAV file. Without a sound card these are seconds of game time.
    static bool Record(const std::string& path, float seconds);
    static bool IsRecording();

    // The names of those that are connected. None is ever opened.
    static std::vector<std::string> Microphones();
};
