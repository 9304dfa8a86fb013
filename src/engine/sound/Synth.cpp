#include "engine/sound/Synth.h"
#include "engine/math/Math.h"
#include "engine/sound/Filter.h"
#include <array>
#include <optional>

static constexpr int Step = 32;            // samples between two looks at the curves
static constexpr float Thousandth = -6.9f; // natural logarithm

static float Sine(float turns) {
    static constexpr int Size = 2048;
    static const auto table = [] {
        std::array<float, Size + 1> sines;
        for (int i = 0; i <= Size; i++) sines[i] = std::sin(2 * Pi * static_cast<float>(i) / Size);
        return sines;
    }();
    float at = (turns - std::floor(turns)) * Size;
    int index = std::min(static_cast<int>(at), Size - 1);
    return LerpUnclamped(table[index], table[index + 1], at - static_cast<float>(index));
}

// Rounds the jump of a wave over two samples, without which high notes would whistle.
static float SmoothJump(float phase, float step) {
    if (phase < step) {
        float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

namespace {
class Noise {
public:
    Noise(Wave wave, Random& random) : _wave(wave), _random(random) {}

    float Next() {
        float white = _random.Float(-1, 1);
        if (_wave == Wave::White) return white;
        if (_wave == Wave::Brown) return (_a = 0.995f * _a + 0.1f * white) * 0.8f;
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

// A plucked string: a short noise that runs round and round and gets softer on the way.
class PluckedString {
public:
    PluckedString(float hz, float decay, float softness, Random& random) {
        _damping = Lerp(0.1f, 0.5f, softness);
        float period = SampleRate / hz - _damping;
        auto whole = std::max(2, static_cast<int>(period - 0.1f));
        float rest = period - static_cast<float>(whole);
        _tuning = (1 - rest) / (1 + rest);
        _feedback = std::exp(Thousandth / (hz * decay));
        _ring.resize(whole);
        float smooth = 0, mean = 0;
        for (float& sample : _ring) {
            smooth = Lerp(random.Float(-1, 1), smooth, 0.3f + 0.6f * softness);
            mean += (sample = smooth);
        }
        mean /= static_cast<float>(whole);
        float loudest = 0;
        for (float& sample : _ring) loudest = std::max(loudest, std::abs(sample -= mean));
        for (float& sample : _ring) sample /= loudest;
    }

    float Next() {
        float sample = _ring[_at];
        float softened = Lerp(sample, _previous, _damping) * _feedback;
        _previous = sample;
        // Delays by the part of a sample that the tuning still needs.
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

struct Tone {
    float ratio, gain, phase, fade; // `fade`: thousandths lost a second beyond what the layer loses
};

// One note of one layer.
class Player {
public:
    Player(const SoundLayer& layer, const Note& note, Random& random)
        : _layer(layer), _note(note), _random(random), _noise(layer.wave, random),
          _pitch(Glide(layer.pitch)) {
        _length = note.length > 0    ? note.length
                  : layer.length > 0 ? layer.length
                                     : layer.attack + layer.decay;
        if (layer.wave == Wave::String) _string.emplace(PitchAt(0), layer.decay, layer.color, random);
        if (layer.partials.empty()) _tones.push_back({1, 1, 0, 0});
        for (Vec2 partial : layer.partials) {
            bool rings = layer.sustain == 0 && partial.x > 1.1f;
            float fade = rings ? (std::sqrt(partial.x) - 1) / layer.decay : 0;
            _tones.push_back({partial.x, partial.y, random.Float01(), fade});
        }
        for (const Curve* curve : {&layer.highPass, &layer.lowPass, &layer.bandPass})
            _cutoffs.push_back(Glide(*curve));
        for (Vec2 formant : layer.formants) {
            _formants.emplace_back().Tune(formant.x, 6);
            _formantGains.push_back(formant.y);
        }
    }

    void AddTo(Track& track) {
        auto first = static_cast<int64_t>(_note.start * SampleRate);
        auto count = static_cast<int64_t>((_length + _layer.release) * SampleRate);
        count = std::min(count, static_cast<int64_t>(track.Frames()) - first);
        float side = (std::clamp(_note.pan + _layer.pan, -1.0f, 1.0f) + 1) * Pi / 4;
        float left = track.right.empty() ? 1 : std::cos(side) * std::sqrt(2.0f),
              right = std::sin(side) * std::sqrt(2.0f);
        float level = LevelAt(0);
        for (int64_t done = 0; done < count; done += Step) {
            float time = static_cast<float>(done) / SampleRate, next = time + float{Step} / SampleRate;
            float newLevel = done + Step >= count ? 0 : LevelAt(next);
            Prepare(time);
            for (int64_t i = done; i < std::min(done + Step, count); i++) {
                float sample = NextSample() * Lerp(level, newLevel, static_cast<float>(i - done) / Step);
                track.left[first + i] += sample * left;
                if (!track.right.empty()) track.right[first + i] += sample * right;
            }
            level = newLevel;
        }
    }

private:
    // The same keys in octaves, so that the way between them sounds even.
    static Curve Glide(Curve curve) {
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
            _stray = LerpUnclamped(_stray, _random.Float(-1, 1), Pace);
            semitones += _layer.wander * _stray * 5;
        }
        return std::exp2(_pitch(time) + semitones / 12) * _note.pitch;
    }

    float FallAt(float time) const {
        if (time < _layer.attack || _layer.wave == Wave::String) return 1; // strings fall by themselves
        return _layer.sustain + (1 - _layer.sustain) * std::exp(Thousandth * (time - _layer.attack) /
                                                                std::max(_layer.decay, 0.0001f));
    }

    float LevelAt(float time) const {
        const SoundLayer& l = _layer;
        float level = time < l.attack ? time / l.attack : FallAt(time);
        if (time > _length) level *= std::exp(Thousandth * (time - _length) / l.release);
        if (l.tremolo.x > 0) level *= 1 - l.tremolo.y * (0.5f + 0.5f * Sine(l.tremolo.x * time));
        return level * l.gain(time) * _note.gain;
    }

    void Prepare(float time) {
        _step = std::min(PitchAt(time) / SampleRate, 0.49f);
        _depth = _layer.fm.y * FallAt(time) / (2 * Pi);
        for (Tone& tone : _tones) tone.gain *= std::exp(Thousandth * tone.fade * Step / SampleRate);
        for (size_t i = 0; i < _cutoffs.size(); i++)
            if (!_cutoffs[i].keys.empty()) _filters[i].Tune(std::exp2(_cutoffs[i](time)), _layer.resonance);
    }

    float NextSample() {
        float sample = _string ? _string->Next() : _layer.wave >= Wave::White ? _noise.Next() : NextOfTones();
        if (!_cutoffs[0].keys.empty()) _filters[0].Run(sample), sample = _filters[0].high;
        if (!_cutoffs[1].keys.empty()) _filters[1].Run(sample), sample = _filters[1].low;
        if (!_cutoffs[2].keys.empty()) _filters[2].Run(sample), sample = _filters[2].band;
        if (_formants.empty()) return sample;
        float sum = 0;
        for (size_t i = 0; i < _formants.size(); i++) {
            _formants[i].Run(sample);
            sum += _formants[i].band * _formantGains[i];
        }
        return sum;
    }

    float NextOfTones() {
        float sum = 0;
        for (Tone& tone : _tones) {
            float step = std::min(_step * tone.ratio, 0.49f);
            sum += tone.gain * WaveAt(tone.phase, step);
            tone.phase += step;
            if (tone.phase >= 1) tone.phase -= 1;
        }
        return sum;
    }

    float WaveAt(float phase, float step) {
        switch (_layer.wave) {
        case Wave::Triangle:
            return 1 - 4 * std::abs(phase - 0.5f);
        case Wave::Saw:
            return 0.7f * (2 * phase - 1 - SmoothJump(phase, step));
        case Wave::Square: {
            float fall = phase + 1 - _layer.color;
            fall -= std::floor(fall);
            return 0.6f *
                   ((phase < _layer.color ? 1.0f : -1.0f) + SmoothJump(phase, step) - SmoothJump(fall, step));
        }
        default:
            break;
        }
        if (_depth == 0) return Sine(phase);
        _modulation += step * _layer.fm.x;
        if (_modulation >= 1) _modulation -= std::floor(_modulation);
        return Sine(phase + _depth * Sine(_modulation));
    }

    const SoundLayer& _layer;
    const Note& _note;
    Random& _random;
    Noise _noise;
    std::optional<PluckedString> _string;
    std::vector<Tone> _tones;
    Curve _pitch;
    std::vector<Curve> _cutoffs; // of the filters
    Filter _filters[3];
    std::vector<Filter> _formants;
    std::vector<float> _formantGains;
    float _length, _step = 0, _depth = 0, _modulation = 0, _stray = 0;
};
} // namespace

float DurationOf(const SoundLayer& layer, float length) {
    if (length <= 0) length = layer.length > 0 ? layer.length : layer.attack + layer.decay;
    const LayerRepeat& repeat = layer.repeat;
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
        one.gain *= repeat.gain(since);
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
