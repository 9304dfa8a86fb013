#pragma once
#include "engine/data/Record.h"
#include "engine/sound/SampleBuffer.h"

class Random;
struct Note;
struct Track;

// How to make a sound:
//
//     {   // a cork that pops
//         "loudness": -24,
//         "layers": [
//             {"wave": "Sine", "pitch": [[0, 300], [0.05, 900]], "decay": 0.06},
//             {"wave": "White", "lowPass": 2000, "decay": 0.02, "gain": 0.4}
//         ]
//     }
//
// The time in curves is in seconds from the start of the layer. {"base": "Sounds/Pop", "seed": 2} is a variant of
// another sound with other random numbers; it may change other fields too.

ENUM(Wave, Sine, Triangle, Saw, Square, String, White, Pink, Brown)

// Repeats a layer, each time a little different.
struct LayerRepeat {
    RECORD(LayerRepeat)
    int count = 1;
    float every = 0, scatter = 0; // seconds from one to the next, and the most by which one is later at random
    float vary = 0;               // semitones by which each is higher or lower at random; it may be a little softer too
    Curve pitch = Curve::Constant(0), gain = Curve::Constant(1); // semitones and factor, by its start time
};

// A tone or noise.
struct SoundLayer {
    RECORD(SoundLayer)
    Wave wave = Wave::Sine;
    Curve pitch; // Hz; in music a factor of the note's own, 1 if not given
    Curve gain = Curve::Constant(1);

    // The layer rises during `attack`, falls to `sustain` during `decay`, stays there for `length`, and fades during
    // `release`. The times of falling count until a thousandth is left.
    float at = 0, attack = 0.002f, decay = 0.3f, sustain = 0, release = 0.05f;
    float length = 0; // 0: until `decay` is over; in music, as long as the note

    float color = 0.5f;         // width of the pulse of a Square, softness of a String
    std::vector<Vec2> partials; // [factor of the pitch, gain] of several tones in place of a single one
    Vec2 fm;                    // [factor of the pitch, depth] of a modulation that makes a Sine metallic
    Vec3 vibrato;               // [Hz, semitones, seconds until it is full]
    Vec2 tremolo;               // [Hz, depth up to 1]
    float wander = 0;           // semitones by which the pitch changes at random, as in a living voice
    Curve lowPass, highPass, bandPass; // frequency of each filter in Hz; without keys there is no filter
    float resonance = 0.7f;            // how sharp the filters are
    std::vector<Vec2> formants;        // [Hz, gain] of the tones that a throat or a box makes louder

    float pan = 0;   // -1 left, 1 right
    float width = 0; // how far the layer is spread to both sides
    LayerRepeat repeat;
};

struct SoundRecipe {
    RECORD(SoundRecipe)
    std::string base;
    int seed = 1;
    float loudness = -20; // decibels of its loudest moment
    float boost = 0;      // decibels on top of that, for sounds that the game plays at a small volume
    // How the game plays the sound, unless code says otherwise: a factor, and the least seconds between two plays.
    float volume = 1, pause = 0.1f;
    float transpose = 0; // semitones
    float bright = 0;    // decibels by which high tones are raised and low tones lowered
    bool stereo = false;
    // Seconds after which the sound begins again without a gap; layers without a length never pause then.
    float loop = 0;

    std::vector<SoundLayer> layers;
    float drive = 0; // warm distortion, in decibels
    Vec2 echo;       // [seconds, gain]
    Vec2 reverb;     // [gain, seconds]

    // Reads the base too, and reports mistakes. False if the recipe doesn't make a sound.
    bool Read(const Json& json, ReadContext& context);
    int Channels() const { return stereo ? 2 : 1; }
    int Frames() const;
    float Gain() const { return FromDecibels(boost); }
    Track Play() const;

private:
    float Duration() const;
    bool SoundsThroughout(const SoundLayer& layer) const;
    void AddThroughout(const Note& note, Random& random, Track& track) const;
};
