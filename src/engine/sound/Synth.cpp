/*
 * Makes the samples of a layer from tones, noise or a plucked string, and adds them to what the
 * track already holds. AddLayer works out start, pitch, gain and place of each repetition and lets
 * a Player add it. A Player goes through its note in steps of 32 samples: Prepare reads the
 * curves, Make fills the samples, and AddTo scales them by a level that glides from step to step.
 * Tones, filters and strings carry their state along, so the steps must come in order of time.
 */
#include "engine/sound/Synth.h"
#include "engine/math/Math.h"
#include "engine/sound/Filter.h"
#include <array>
#include <optional>
#include <utility>

static constexpr int Step = 32;            // number of samples for which the curves are read once
static constexpr float Thousandth = -6.9f; // natural logarithm
static constexpr float FormantSharpness = 6;

static float Sine(float turns) {
    static constexpr int Size = 2048;
    static const auto table = [] {
        std::array<float, Size + 1> sines;
        for (int i = 0; i <= Size; i++) sines[i] = std::sin(2 * Pi * static_cast<float>(i) / Size);
        return sines;
    }();
    // The input is in turns, not radians: 0.25 lands on entry 512, where the sine is 1. A tiny
    // negative input can round up to a full turn; the index then stops at 2047 and the extra last
    // entry is read.
    float at = (turns - std::floor(turns)) * Size;
    int index = std::min(static_cast<int>(at), Size - 1);
    return LerpUnclamped(table[index], table[index + 1], at - static_cast<float>(index));
}

// Rounds the jump of a wave over two samples. Without that, high notes would whistle.
static float SmoothJump(float phase, float step) {
    // At phase 0 the result is -1. A Saw subtracts it and comes out at 0, the middle of its jump
    // from 1 to -1. Further than one step from the jump, both parts are 0.
    float after = std::max(0.0f, 1 - phase / step), before = std::max(0.0f, 1 - (1 - phase) / step);
    return before * before - after * after;
}

namespace {
class Noise {
public:
    Noise(Wave wave, Random& random) : _wave(wave), _random(random) {}

    float Next() {
        float white = _random.Float(-1, 1);
        if (_wave == Wave::White) return white;
        // The sum forgets half a percent with each sample, so that it can't drift away.
        if (_wave == Wave::Brown) return (_a = 0.995f * _a + 0.1f * white) * 0.8f;
        // Three sums that forget at different speeds: the slowest holds the low tones, the faster
        // ones reach higher.
        _a = 0.99765f * _a + white * 0.099046f;
        _b = 0.963f * _b + white * 0.2965164f;
        _c = 0.57f * _c + white * 1.0526913f;
        return (_a + _b + _c + white * 0.1848f) * 0.35f;
    }

private:
    Wave _wave;
    Random& _random;
    float _a = 0, _b = 0, _c = 0;
};

// A plucked string: the shape of the string is repeated again and again, each time a little softer.
class PluckedString {
public:
    PluckedString(float hz, float decay, float softness, Random& random) {
        _damping = Lerp(0.1f, 0.5f, softness);
        // The softening in Next delays by about _damping samples, so the rest of the round must be
        // shorter by that much.
        float period = SampleRate / hz - _damping;
        // Unless the note is very high, this leaves at least 0.1 samples to the fine delay: a
        // period of 100.5 is split into 100 and 0.5, but 100.05 into 99 and 1.05. With a rest of
        // 0, _tuning would be 1 and the delay would ring on without end.
        auto whole = std::max(2, static_cast<int>(period - 0.1f));
        float rest = period - static_cast<float>(whole);
        _tuning = (1 - rest) / (1 + rest);
        // The factor for one round: at 100 Hz and a decay of 0.5 seconds, 50 rounds of 0.871 leave
        // a thousandth.
        _feedback = std::exp(Thousandth / (hz * decay));
        // The finger pulls the string to a corner: near its end, the string sounds sharper. The roughness is the
        // finger's.
        float corner = Lerp(0.04f, 0.3f, softness), roughness = 0.4f * (1 - softness);
        for (int i = 0; i < whole; i++) {
            float at = static_cast<float>(i) / static_cast<float>(whole);
            float shape = at < corner ? at / corner : (1 - at) / (1 - corner);
            _ring.push_back(2 * shape - 1 + roughness * random.Float(-1, 1));
        }
    }

    float Next() {
        float sample = _ring[_at];
        float softened = Lerp(sample, _previous, _damping) * _feedback;
        _previous = sample;
        // A delay by a part of a sample, which the exact pitch needs.
        float tuned = _tuning * softened + _passed - _tuning * _last;
        _passed = softened;
        _last = tuned;
        _ring[_at] = tuned;
        _at = (_at + 1) % _ring.size();
        return sample;
    }

private:
    std::vector<float> _ring;
    size_t _at = 0;
    float _damping, _tuning, _feedback, _previous = 0, _passed = 0, _last = 0;
};

// One wave of a layer. `ratio` is a factor of the pitch, `phase` is in turns, and `gain` shrinks
// from step to step as the tone fades.
struct Tone {
    float ratio, gain, phase;
    float fade; // how much faster than its layer this tone falls, in thousandths a second
    float modulation = 0;
};

// One note of one layer.
class Player {
public:
    // Keeps references to the layer, the note and the random numbers, so these must outlive the
    // player.
    Player(const SoundLayer& layer, const Note& note, Random& random)
        : _layer(layer), _note(note), _random(random), _noise(layer.wave, random),
          _pitch(Glide(layer.pitch)) {
        // DurationOf chooses the length in the same order. If the two differed, the track could be
        // too short and cut the note.
        _length = note.length > 0    ? note.length
                  : layer.length > 0 ? layer.length
                                     : layer.attack + layer.decay;
        // The string takes its pitch here once; later changes by the curve, vibrato or wander
        // don't reach it.
        if (layer.wave == Wave::String) _string.emplace(PitchAt(0), layer.decay, layer.color, random);
        if (layer.partials.empty()) _tones.push_back({1, 1, 0, 0});
        for (Vec2 partial : layer.partials) {
            bool rings = layer.sustain == 0 && partial.x > 1.1f;
            // Higher partials die sooner, by the root of their factor. With factor 4 and a decay
            // of 0.5 the fade is 2 a second on top of the layer's own 2, so a thousandth is left
            // after 0.25 seconds instead of 0.5.
            float fade = rings ? (std::sqrt(partial.x) - 1) / layer.decay : 0;
            _tones.push_back({partial.x, partial.y, random.Float01(), fade});
        }
        auto add = [this](const Curve& cutoff, Filter::Kind kind) {
            if (!cutoff.keys.empty()) _filters.push_back({Glide(cutoff), Filter(kind)});
        };
        add(layer.highPass, Filter::High);
        add(layer.lowPass, Filter::Low);
        add(layer.bandPass, Filter::Band);
        for (Vec2 formant : layer.formants) {
            _formants.push_back({formant.y, Filter(Filter::Band)});
            // Formants stay where they are, so one tuning is enough, while Prepare tunes the other
            // filters at each step.
            _formants.back().filter.Tune(formant.x, FormantSharpness);
        }
    }

    void AddTo(Track& track) {
        auto first = static_cast<int64_t>(std::max(_note.start, 0.0f) * SampleRate);
        auto count = static_cast<int64_t>((_length + _layer.release) * SampleRate);
        // Negative when the note starts after the end of the track; then the loop below doesn't
        // run.
        count = std::min(count, static_cast<int64_t>(track.Frames()) - first);
        // An angle from 0 to a quarter turn. In the middle both sides get 1, at the far left they
        // get 1.41 and 0, so the power stays the same. A track with one channel ignores the place.
        float side = (std::clamp(_note.pan + _layer.pan, -1.0f, 1.0f) + 1) * Pi / 4;
        float left = track.right.empty() ? 1 : std::cos(side) * std::sqrt(2.0f),
              right = std::sin(side) * std::sqrt(2.0f);
        float level = LevelAt(0);
        for (int64_t done = 0; done < count; done += Step) {
            float time = static_cast<float>(done) / SampleRate, next = time + float{Step} / SampleRate;
            // The last step heads for 0, also where the end of the track cuts the note short.
            float newLevel = done + Step >= count ? 0 : LevelAt(next);
            float samples[Step] = {};
            Prepare(time);
            Make(samples);
            for (int64_t i = 0; i < std::min<int64_t>(Step, count - done); i++) {
                float sample = samples[i] * LerpUnclamped(level, newLevel, static_cast<float>(i) / Step);
                track.left[first + done + i] += sample * left;
                if (!track.right.empty()) track.right[first + done + i] += sample * right;
            }
            level = newLevel;
        }
    }

private:
    // Turns the keys from Hz into octaves: between these, the pitch glides evenly for the ear.
    static Curve Glide(Curve curve) {
        // The lower limit is there because 0 has no logarithm. Halfway between 220 and 880 Hz, the
        // glide is at 440.
        for (Curve::Key& key : curve.keys) key.value = std::log2(std::max(key.value, 0.001f));
        for (size_t i = 1; i < curve.keys.size(); i++) {
            Curve::Key &a = curve.keys[i - 1], &b = curve.keys[i];
            a.out = b.in = (b.value - a.value) / (b.time - a.time);
        }
        return curve;
    }

    float PitchAt(float time) {
        float semitones = 0;
        if (_layer.vibrato.x > 0)
            semitones += _layer.vibrato.y * Sine(_layer.vibrato.x * time) *
                         (_layer.vibrato.z > 0 ? Clamp01(time / _layer.vibrato.z) : 1);
        if (_layer.wander > 0) {
            static constexpr float Pace = 0.03f;
            // This slow average of random numbers mostly stays far below 1, hence the factor 5
            // below. Each call moves it on, so the pace of the wandering depends on one call for
            // each step.
            _stray = LerpUnclamped(_stray, _random.Float(-1, 1), Pace);
            semitones += _layer.wander * _stray * 5;
        }
        // The curve is in octaves by now, so 12 semitones add 1 and double the pitch.
        return std::exp2(_pitch(time) + semitones / 12) * _note.pitch;
    }

    float FallAt(float time) const {
        if (time < _layer.attack || _layer.wave == Wave::String) return 1; // strings fall by themselves
        // With a sustain of 0.5, the level is about 0.5005 when the decay is over. The least decay
        // avoids a division by 0.
        return _layer.sustain + (1 - _layer.sustain) * std::exp(Thousandth * (time - _layer.attack) /
                                                                std::max(_layer.decay, 0.0001f));
    }

    float LevelAt(float time) const {
        const SoundLayer& l = _layer;
        // With an attack of 0 the first case can't occur, so nothing is divided by 0.
        float level = time < l.attack ? time / l.attack : FallAt(time);
        if (time > _length) level *= std::exp(Thousandth * (time - _length) / l.release);
        // A depth of 0.4 swings the level between 0.6 and 1.
        if (l.tremolo.x > 0) level *= 1 - l.tremolo.y * (0.5f + 0.5f * Sine(l.tremolo.x * time));
        return level * l.gain(time) * _note.gain;
    }

    void Prepare(float time) {
        _step = PitchAt(time) / SampleRate;
        // Division by a full circle turns radians into the turns that Sine takes. The depth falls
        // with the layer, so the tone gets purer as it fades.
        _depth = _layer.fm.y * FallAt(time) / (2 * Pi);
        for (Tone& tone : _tones) tone.gain *= std::exp(Thousandth * tone.fade * Step / SampleRate);
        for (auto& [cutoff, filter] : _filters) filter.Tune(std::exp2(cutoff(time)), _layer.resonance);
    }

    // The samples must come in as zeros, because tones add to them. The filters run in a row, each
    // on the result of the one before.
    void Make(float* samples) {
        if (_string)
            for (int i = 0; i < Step; i++) samples[i] = _string->Next();
        else if (_layer.wave >= Wave::White)
            for (int i = 0; i < Step; i++) samples[i] = _noise.Next();
        else
            for (Tone& tone : _tones) AddTone(tone, samples);
        for (auto& [cutoff, filter] : _filters)
            for (int i = 0; i < Step; i++) samples[i] = filter.Run(samples[i]);
        if (_formants.empty()) return;
        for (int i = 0; i < Step; i++) {
            // The formants run side by side on the same input, and the sample itself is left out
            // of their sum.
            float sample = std::exchange(samples[i], 0.0f);
            for (auto& [gain, filter] : _formants) samples[i] += gain * filter.Run(sample);
        }
    }

    void AddTone(Tone& tone, float* samples) {
        float width = _layer.color;
        switch (_layer.wave) {
        case Wave::Triangle:
            return AddWave(tone, _step, samples,
                           [](float phase, float) { return 1 - 4 * std::abs(phase - 0.5f); });
        case Wave::Saw:
            return AddWave(tone, _step, samples, [](float phase, float step) {
                return 0.7f * (2 * phase - 1 - SmoothJump(phase, step));
            });
        case Wave::Square:
            return AddWave(tone, _step, samples, [width](float phase, float step) {
                // The phase counted from the fall at `width`: with a width of 0.25, phase 0.2
                // gives 0.95 and phase 0.5 gives 0.25. So the fall is smoothed in the same way as
                // the rise.
                float fall = phase < width ? phase + 1 - width : phase - width;
                float level = phase < width ? 1.0f : -1.0f;
                return 0.6f * (level + SmoothJump(phase, step) - SmoothJump(fall, step));
            });
        default:
            if (_depth == 0)
                return AddWave(tone, _step, samples, [](float phase, float) { return Sine(phase); });
            return AddWave(tone, _step, samples, [&](float phase, float step) {
                tone.modulation += step * _layer.fm.x;
                return Sine(phase + _depth * Sine(tone.modulation));
            });
        }
    }

    // No round of the loop depends on the one before, so that the compiler can do several at once.
    template<class Shape> static void AddWave(Tone& tone, float pitch, float* samples, Shape shape) {
        // Keeps the tone below half a turn for each sample, the highest that samples can hold.
        float step = std::min(pitch * tone.ratio, 0.49f), start = tone.phase, gain = tone.gain;
        for (int i = 0; i < Step; i++) {
            float turns = start + step * static_cast<float>(i);
            // `turns` isn't negative, so the cast rounds down and leaves a phase from 0 to 1.
            samples[i] += gain * shape(turns - static_cast<float>(static_cast<int>(turns)), step);
        }
        float end = start + step * Step;
        // The next step goes on from here without a jump.
        tone.phase = end - std::floor(end);
    }

    const SoundLayer& _layer;
    const Note& _note;
    Random& _random;
    Noise _noise;
    std::optional<PluckedString> _string;
    std::vector<Tone> _tones;
    Curve _pitch;
    struct Cutoff {
        Curve hertz;
        Filter filter;
    };
    struct Formant {
        float gain;
        Filter filter;
    };
    std::vector<Cutoff> _filters;
    std::vector<Formant> _formants;
    float _length, _step = 0, _depth = 0, _stray = 0;
};
} // namespace

float DurationOf(const SoundLayer& layer, float length) {
    if (length <= 0) length = layer.length > 0 ? layer.length : layer.attack + layer.decay;
    const LayerRepeat& repeat = layer.repeat;
    // With 3 repetitions every 0.5 seconds, a scatter of 0.1, a length of 0.302 and a release of
    // 0.05, this is 1.452 seconds.
    return layer.at + static_cast<float>(repeat.count - 1) * repeat.every + repeat.scatter + length +
           layer.release;
}

void AddLayer(const SoundLayer& layer, const Note& note, Random& random, Track& track) {
    const LayerRepeat& repeat = layer.repeat;
    for (int i = 0; i < repeat.count; i++) {
        float since = static_cast<float>(i) * repeat.every + random.Float(0, repeat.scatter);
        float semitones = repeat.pitch(since) + random.Float(-repeat.vary, repeat.vary);
        Note one = note;
        one.start += layer.at + since;
        one.pitch *= std::exp2(semitones / 12);
        // With a `vary` of 2, the factor is at least 0.79, about 2 decibels softer.
        one.gain *= repeat.gain(since) * std::exp2(random.Float(-repeat.vary, 0) / 6);
        // A single wide layer is played twice, once towards each side. Both players draw their own
        // random numbers, so noise and the phases of partials differ between the sides.
        if (layer.width > 0 && repeat.count == 1) {
            Note other = one;
            other.pan += layer.width;
            one.pan -= layer.width;
            Player(layer, other, random).AddTo(track);
        } else if (layer.width > 0) {
            one.pan += random.Float(-layer.width, layer.width);
        }
        Player(layer, one, random).AddTo(track);
    }
}
