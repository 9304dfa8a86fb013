/*
 * Turns a written piece of music into stereo samples. Reading parses each pattern's text into
 * notes measured in beats, then checks that instruments, patterns and lengths fit together. Play
 * relies on these checks, so a piece must pass Read first. It renders one instrument after the
 * other through all sections, each into a track of its own, and mixes these with their echo.
 */
#include "engine/sound/MusicRecipe.h"
#include "engine/core/Format.h"
#include "engine/core/Words.h"
#include "engine/data/Asset.h"
#include "engine/math/Math.h"
#include "engine/sound/Effects.h"
#include "engine/sound/SampleBuffer.h"
#include <charconv>

FIELDS(Instrument, layers, gain, pan, reverb, strum, loose)
FIELDS(MusicRecipe, base, tempo, loudness, volume, pause, reverb, loop, instruments, patterns, sections)

static constexpr float LongestPiece = 600; // seconds
static constexpr float LastEcho = 3;    // seconds after the last note of a piece that ends
static constexpr float LoudStretch = 8; // seconds; the loudest part of this length decides how loud a piece is
static constexpr float Stress = 1.35f, Softness = 0.65f;

// ---- Notes

// Reads a note like "f#4" as a key of the piano, on which a4 is 69. False if it isn't a note.
static bool ReadKey(std::string_view name, int& octave, int& key) {
    // Semitones above c, because octaves start there: a4 is 9 + 12 * 5 = 69, and b3 with 59 lies
    // just below c4 with 60.
    static constexpr int Keys[] = {9, 11, 0, 2, 4, 5, 7}; // from a on
    if (name.empty() || name[0] < 'a' || name[0] > 'g') return false;
    key = Keys[name[0] - 'a'];
    name.remove_prefix(1);
    if (name.starts_with('#') || (name.starts_with('b'))) {
        key += name[0] == '#' ? 1 : -1;
        name.remove_prefix(1);
    }
    // Without a digit, the octave stays that of the note before, also within a chord: in "d3+a",
    // the a is a3.
    if (!name.empty()) {
        if (name.size() > 1 || name[0] < '0' || name[0] > '8') return false;
        octave = name[0] - '0';
    }
    key += 12 * (octave + 1);
    return true;
}

bool ValueTraits<Pattern>::Read(Pattern& value, const Json& json, ReadContext& context) {
    if (json.GetKind() != Json::Kind::Text) return context.Report(json, "notes in quotes were expected");
    Pattern pattern;
    pattern.text = json.Text();
    std::string_view text = pattern.text;
    float length = 1, bar = 0, barStart = 0;
    int octave = 4;
    for (std::string_view word = TakeWord(text); !word.empty(); word = TakeWord(text)) {
        if (word == "|") {
            // The first bar sets the length for the later ones. The tolerance below allows for
            // rounded beats: three notes of .333 still fill one beat.
            if (bar == 0) bar = pattern.beats;
            if (std::abs(pattern.beats - barStart - bar) > 0.01f)
                return context.Report(json, Format("the bar before \"{}\" has {} beats, the first one {}",
                                                   text.substr(0, 12), pattern.beats - barStart, bar));
            barStart = pattern.beats;
            continue;
        }
        auto fail = [&] { return context.Report(json, Format("\"{}\" isn't a note", word)); };
        std::string_view rest = word;
        float gain = 1;
        // These marks come last in a word, after the beats, and multiply: two ' give 1.35 * 1.35 =
        // 1.82.
        for (; rest.ends_with('\'') || rest.ends_with(','); rest.remove_suffix(1))
            gain *= rest.ends_with('\'') ? Stress : Softness;
        if (size_t colon = rest.find(':'); colon != std::string_view::npos) {
            const char* end = rest.data() + rest.size();
            // This writes into the variable outside the loop, so the words that follow keep these
            // beats until another colon.
            if (std::from_chars(rest.data() + colon + 1, end, length).ptr != end || !(length > 0))
                return fail();
            rest = rest.substr(0, colon);
        }
        if (rest == "~") {
            if (pattern.notes.empty()) return fail();
            // The last note's inChord is the number of chord notes before it, so the whole chord
            // gets longer: after "d3+a+d4" it is 2, and three notes grow.
            int last = pattern.notes.back().inChord;
            for (int i = 0; i <= last; i++) pattern.notes[pattern.notes.size() - 1 - i].beats += length;
        } else if (rest != "-") {
            for (int inChord = 0; !rest.empty(); inChord++) {
                int key = 0;
                std::string_view name = rest.substr(0, rest.find('+'));
                if (!ReadKey(name, octave, key)) return fail();
                rest.remove_prefix(std::min(name.size() + 1, rest.size()));
                float hertz = 440 * std::exp2(static_cast<float>(key - 69) / 12);
                pattern.notes.push_back({pattern.beats, length, hertz, gain, inChord});
            }
        }
        pattern.beats += length;
    }
    // A pattern without beats would never move the loop in PlayInstrument on.
    if (pattern.beats == 0) return context.Report(json, "notes were expected");
    value = std::move(pattern);
    return true;
}

// ---- The piece

static std::vector<const Pattern*> PatternsOf(const MusicRecipe& music, std::string_view names) {
    // A pattern named twice is found twice. Unknown names are skipped, since Read still asks for
    // beats after reporting them. The pointers lead into the recipe's map, which mustn't lose
    // these patterns meanwhile.
    std::vector<const Pattern*> found;
    for (std::string_view name = TakeWord(names); !name.empty(); name = TakeWord(names))
        if (auto pattern = music.patterns.find(std::string(name)); pattern != music.patterns.end())
            found.push_back(&pattern->second);
    return found;
}

static float BeatsOf(const MusicRecipe& music, std::string_view names) {
    float beats = 0;
    for (const Pattern* pattern : PatternsOf(music, names)) beats += pattern->beats;
    return beats;
}

float MusicRecipe::BeatsOf(size_t section) const {
    float longest = 0;
    for (const auto& [instrument, names] : sections[section])
        longest = std::max(longest, ::BeatsOf(*this, names));
    return longest;
}

bool MusicRecipe::Read(const Json& json, ReadContext& context) {
    if (!ReadWithBase(TypeInfo, this, json, context, ".music.json")) return false;
    int problems = context.problems;
    if (!(tempo >= 20 && tempo <= 600)) context.Report(json["tempo"], "must be from 20 to 600");
    if (sections.empty()) context.Report(json, "music needs sections");
    for (size_t i = 0; i < sections.size(); i++)
        for (const Json& part : json["sections"][i].Items()) {
            if (!instruments.contains(part.Key())) context.Report(part, "there is no such instrument");
            std::string_view names = part.Text();
            for (std::string_view name = TakeWord(names); !name.empty(); name = TakeWord(names))
                if (!patterns.contains(std::string(name)))
                    context.Report(part, Format("there is no pattern \"{}\"", name));
            // Each part must fill its section in whole rounds: in 12 beats, a part of 4 goes round
            // 3 times, but one of 8 would need 1.5.
            float rounds = BeatsOf(i) / ::BeatsOf(*this, part.Text());
            if (std::abs(rounds - std::round(rounds)) > 0.01f)
                context.Report(part, Format("doesn't fit into the {} beats of its section", BeatsOf(i)));
        }
    // This waits until the other checks have passed, because Duration divides by the tempo.
    if (context.problems == problems && !(Duration() > 0 && Duration() <= LongestPiece))
        context.Report(json, Format("music must last up to {} seconds, not {}", LongestPiece, Duration()));
    return context.problems == problems;
}

float MusicRecipe::Duration() const {
    float beats = 0;
    for (size_t i = 0; i < sections.size(); i++) beats += BeatsOf(i);
    return beats * 60 / tempo + (loop ? 0 : LastEcho);
}

int MusicRecipe::Frames() const { return static_cast<int>(Duration() * SampleRate); }

void MusicRecipe::PlayInstrument(const std::string& name, Random& random, Track& track) const {
    const Instrument& instrument = instruments.at(name);
    auto play = [&](const Pattern::Note& written, float sectionBeat) {
        Note note;
        // Strum and loose are seconds, so they don't shrink at a faster tempo. A strum of 0.02
        // delays the third note of a chord by 0.04 seconds.
        note.start = (sectionBeat + written.beat) * 60 / tempo +
                     static_cast<float>(written.inChord) * instrument.strum +
                     random.Float(0, instrument.loose);
        note.length = written.beats * 60 / tempo;
        note.pitch = written.hertz;
        note.gain = written.gain * random.Float(0.9f, 1.1f);
        note.pan = instrument.pan;
        for (const SoundLayer& layer : instrument.layers) AddLayer(layer, note, random, track);
    };
    float start = 0;
    // The start, in beats, moves on in the loop's header, so that sections in which the instrument
    // is silent take their time too.
    for (size_t i = 0; i < sections.size(); start += BeatsOf(i++)) {
        auto part = sections[i].find(name);
        if (part == sections[i].end()) continue;
        std::vector<const Pattern*> played = PatternsOf(*this, part->second);
        float end = BeatsOf(i);
        for (float beat = 0; beat < end;)
            for (const Pattern* pattern : played) {
                // Notes from the section's end on are left out, but one that starts earlier keeps
                // its full length and may sound into the next section.
                for (const Pattern::Note& note : pattern->notes)
                    if (beat + note.beat < end) play(note, start + beat);
                beat += pattern->beats;
            }
    }
}

Track MusicRecipe::Play() const {
    auto frames = static_cast<size_t>(Frames());
    // The length of a loop leaves no time for echoes, so its tracks are rendered 3 seconds longer
    // until FoldEnd.
    size_t tail = loop ? static_cast<size_t>(LastEcho * SampleRate) : 0;
    Track mix(true, frames + tail), room(true, frames + tail);
    uint64_t seed = 0;
    for (const auto& [name, instrument] : instruments) {
        // Fixed seeds give the same random numbers at each rendering. They follow the order of
        // names in the map, so a new instrument changes the numbers of those after it.
        Random random(++seed);
        Track track(true, frames + tail);
        PlayInstrument(name, random, track);
        // The echo's level counts from the instrument's own: a gain of -3 and a reverb of -12 send
        // it into the room at -15 decibels.
        float gain = FromDecibels(instrument.gain), echo = gain * FromDecibels(instrument.reverb);
        for (size_t i = 0; i < frames + tail; i++) {
            mix.left[i] += track.left[i] * gain;
            mix.right[i] += track.right[i] * gain;
            room.left[i] += track.left[i] * echo;
            room.right[i] += track.right[i] * echo;
        }
    }
    // The order matters: the tail must hold the echo before it is folded, and the loudness is set
    // last because both steps change the mix.
    AddReverb(room, 1, reverb, mix);
    if (loop) FoldEnd(mix, frames);
    SetLoudness(mix, loudness, LoudStretch);
    return mix;
}
