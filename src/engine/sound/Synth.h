#pragma once
#include "engine/math/Random.h"
#include "engine/sound/SoundRecipe.h"

// One or two channels of samples, from which a clip is made.
struct Track {
    std::vector<float> left, right; // `right` is empty if there is only one channel

    Track(bool stereo, size_t frames) : left(frames), right(stereo ? frames : 0) {}
    size_t Frames() const { return left.size(); }
    template<class Change> void ForEachChannel(Change change) {
        change(left);
        if (!right.empty()) change(right);
    }
};

// How to play a layer once.
struct Note {
    float start = 0;
    float pitch = 1; // factor
    float gain = 1;
    float pan = 0;
    float length = 0; // seconds; 0 for the layer's own length
};

// Seconds from the start of a layer, or of a note, to the end of its last repetition.
float DurationOf(const SoundLayer& layer, float length = 0);
void AddLayer(const SoundLayer& layer, const Note& note, Random& random, Track& track);
