#pragma once
#include "engine/data/Record.h"

class Random;
struct Note;
struct Track;

// What a sound is made of:
//
//     {   // a cork that pops
//         "loudness": -24,
//         "layers": [
//             {"wave": "Sine", "pitch": [[0, 300], [0.05, 900]], "decay": 0.06},
//             {"wave": "White", "lowPass": 2000, "decay": 0.02, "gain": 0.4}
//         ]
//     }
//
// Curves run over the seconds of their layer, and pitches glide evenly to the ear. {"base": "Sounds/Pop", "seed": 2} is
// another throw of the dice, and may change whatever else it likes.

ENUM(Wave, Sine, Triangle, Saw, Square, String, White, Pink, Brown)

// More of the same layer, each a little different.
struct LayerRepeat {
    RECORD(LayerRepeat)
    int count = 1;
    float every = 0, scatter = 0; // seconds from one to the next, and by which each comes later at random
    float vary = 0;               // semitones up or down, at random, and a bit softer
    Curve pitch = Curve::Constant(0), gain = Curve::Constant(1); // semitones and factor, by when one begins
};

// A tone or noise.
struct SoundLayer {
    RECORD(SoundLayer)
    Wave wave = Wave::Sine;
    Curve pitch; // Hz; in music a factor of the note's own, 1 if not given
    Curve gain = Curve::Constant(1);

    // It rises, falls to `sustain`, stays there for its length and dies away. Times of falling are down to a thousandth.
    float at = 0, attack = 0.002f, decay = 0.3f, sustain = 0, release = 0.05f;
    float length = 0; // 0: until it has fallen; in music as long as the note

    float color = 0.5f;         // how wide the pulse of a Square is, how soft a String
    std::vector<Vec2> partials; // [factor of the pitch, gain] of what sounds instead of a single tone
    Vec2 fm;                    // [factor of the pitch, depth] of a modulation that makes a Sine metallic
    Vec3 vibrato;               // [Hz, semitones, seconds until it is full]
    Vec2 tremolo;               // [Hz, depth up to 1]
    float wander = 0;           // semitones by which the pitch strays, as that of living things does
    Curve lowPass, highPass, bandPass; // Hz; without keys there is none
    float resonance = 0.7f;            // how sharp these are
    std::vector<Vec2> formants;        // [Hz, gain] of what a throat or a box lets through

    float pan = 0;   // -1 left, 1 right
    float width = 0; // spreads it to both sides
    LayerRepeat repeat;
};

struct SoundRecipe {
    RECORD(SoundRecipe)
    std::string base;
    int seed = 1;
    float loudness = -20; // decibels of its loudest moment
    float transpose = 0;  // semitones
    bool stereo = false;
    // Seconds after which it begins again without a seam; layers without a length sound throughout.
    float loop = 0;

    std::vector<SoundLayer> layers;
    float drive = 0; // warm distortion, in decibels
    Vec2 echo;       // [seconds, gain]
    Vec2 reverb;     // [gain, seconds]

    // With what it is based on. False, after reporting it, when that doesn't make a sound.
    bool Read(const Json& json, ReadContext& context);
    int Channels() const { return stereo ? 2 : 1; }
    int Frames() const;
    Track Play() const;

private:
    float Duration() const;
    bool SoundsThroughout(const SoundLayer& layer) const;
    void AddThroughout(const Note& note, Random& random, Track& track) const;
};
