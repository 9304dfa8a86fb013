#pragma once
#include "engine/data/MapValue.h"
#include "engine/sound/Synth.h"

// A piece of music:
//
//     {
//         "tempo": 90, "loop": true,
//         "instruments": {"Guitar": {"gain": -3, "layers": [{"wave": "String", "decay": 3}]}},
//         "patterns": {"Waves": "d3:.5 a d4 f# a:1 - | d3+a+d4:4'"},
//         "sections": [{"Guitar": "Waves Waves"}]
//     }
//
// In a section, all instruments play at the same time until the longest part is over; shorter parts begin again.

struct Instrument {
    RECORD(Instrument)
    std::vector<SoundLayer> layers;
    float gain = 0;     // decibels
    float pan = 0;      // -1 left, 1 right
    float reverb = -12; // decibels
    float strum = 0;    // seconds from one note of a chord to the next
    float loose = 0;    // seconds by which notes are early or late, as with human players
};

// A row of notes, like "a4:2": pitch, octave and, after a colon, beats. A note without octave or beats has those of the
// one before. "+" makes a chord, "-" is a pause, "~" holds the note before; "'" makes a note louder, "," softer. "|"
// separates bars, which must all be as long as the first one.
struct Pattern {
    struct Note {
        float beat = 0, beats = 1;
        float hertz = 0;
        float gain = 1;
        int inChord = 0;
    };
    std::string text;
    std::vector<Note> notes;
    float beats = 0;
};

template<> struct ValueTraits<Pattern> {
    static bool Read(Pattern& value, const Json& json, ReadContext& context);
    static void Write(const Pattern& value, JsonWriter& writer) { writer.Text(value.text); }
};

struct MusicRecipe {
    RECORD(MusicRecipe)
    std::string base; // another piece; this one starts with its instruments and patterns, and changes or adds some
    float tempo = 100; // beats a minute
    float loudness = -20;
    float volume = 1, pause = 0.1f; // as in a SoundRecipe
    float reverb = 2;               // seconds
    bool loop = false;
    std::map<std::string, Instrument> instruments;
    std::map<std::string, Pattern> patterns;
    std::vector<std::map<std::string, std::string>> sections; // the patterns that each instrument plays

    // Reports mistakes. False if the piece can't be played.
    bool Read(const Json& json, ReadContext& context);
    int Channels() const { return 2; }
    float Gain() const { return 1; }
    int Frames() const;
    Track Play() const;

private:
    float Duration() const; // seconds
    float BeatsOf(size_t section) const;
    void PlayInstrument(const std::string& name, Random& random, Track& track) const;
};
