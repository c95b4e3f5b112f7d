/*
 * Builds finished sounds from the tables of sounds and music. MakeSound gathers the layers of a
 * sound and has MakeLayer make each by its kind; then it pans and mixes them, adds the room,
 * closes the loop or cuts the silence, and sets the level last. MakeGrains calls MakeLayer again
 * for its grains, so layers can nest. One Dice, seeded by name and take, passes through all of
 * this: the order of layers and throws is part of the result. Unknown materials, instruments,
 * shapes and kinds throw.
 */
#include "tools/content/sound/Layers.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "tools/content/LoadJson.h"
#include "tools/content/sound/Score.h"

namespace content {
namespace {

constexpr double Tail = 2;  // seconds past a loop's end, which fade into its beginning

void Add(Wave& out, size_t at, const Wave& wave, double gain = 1) {
    // The wave grows as needed, and the new samples are zero, so waves can be laid down in any
    // order.
    if (out.size() < at + wave.size()) out.resize(at + wave.size());
    for (size_t i = 0; i < wave.size(); ++i) out[at + i] += wave[i] * float(gain);
}

/// A member that is one number or a list of them.
Wave GlideOf(const Json& value, double otherwise, size_t length) {
    std::vector<double> values;
    for (const Json& v : value) values.push_back(v.Double());
    if (values.empty()) values.push_back(value.Double(otherwise));
    return Glide(values, length);
}

void Stray(Wave& hertz, double octaves, double rate, Dice& dice) {
    const Wave curve = Wander(hertz.size(), rate, dice);
    // The curve bends the pitch evenly both ways: half an octave multiplies by about 0.71 to 1.41.
    for (size_t i = 0; i < hertz.size(); ++i) hertz[i] *= std::exp2(float(octaves) * curve[i]);
}

Biquad::Kind FilterKind(std::string_view shape) {
    if (shape == "low") return Biquad::Low;
    if (shape == "high") return Biquad::High;
    if (shape == "band") return Biquad::Band;
    throw std::runtime_error("no shape of noise \"" + std::string(shape) + '"');
}

Wave MakeModes(const SoundTables& tables, const Json& layer, Dice& dice, double pitch, double rise, double t60, size_t length) {
    const Json& material = (*tables.sounds)["materials"][layer["of"].Text()];
    if (!material.size()) throw std::runtime_error("no material \"" + std::string(layer["of"].Text()) + '"');
    std::vector<Mode> modes;
    for (const Json& row : material) {
        // Each mode strays a little by itself, which changes the chord of the material from take
        // to take, while "f" and pitch move all modes together.
        const double hertz = row[0].Double() * (1 + dice.Uniform(-1, 1) * layer["rough"].Double(0.02)) * layer["f"].Double() * pitch;
        // "bright" is where a mode has fallen to 37% of its level. The third number of a row is a
        // multiple of the layer's "t" and not a time in seconds.
        modes.push_back(
            {hertz, row[1].Double() * dice.Uniform(0.75f, 1.2f) * std::exp(-hertz / layer["bright"].Double(9000)), row[2].Double() * t60});
    }
    Wave wave(length);
    AddModes(modes, wave);
    // The modes die away by themselves, so only the rise matters here: a fall over 99 seconds
    // takes just 0.6 dB in a second.
    Shape(wave, rise, 0, 99);
    return wave;
}

Wave MakeNoise(const Json& layer, Dice& dice, double pitch, double rise, double hold, double t60, size_t length) {
    Wave wave = dice.Noise(length), hertz = GlideOf(layer["f"], 1000, length);
    for (float& f : hertz) f *= float(pitch);
    if (const double octaves = layer["wander"].Double()) Stray(hertz, octaves, layer["rate"].Double(1), dice);
    const Biquad::Kind kind = FilterKind(layer["shape"].Text("band"));
    const double q = layer["q"].Double(1);
    Sweep(wave, kind, hertz, q);
    Shape(wave, rise, hold, t60);
    // The width of a band is its frequency divided by q. Four times the q lets a quarter of the
    // power through and is raised to twice the level; below 50 Hz the gain grows no further.
    if (kind == Biquad::Band)  // a narrow band lets little through: the level follows its width
        for (size_t i = 0; i < length; ++i) wave[i] *= 0.3f * std::sqrt(float(SampleRate / 2 * q) / std::max(hertz[i], 50.0f));
    return wave;
}

Wave MakeTone(const Json& layer, Dice& dice, double pitch, double rise, double hold, double t60, size_t length) {
    Wave hertz = GlideOf(layer["f"], 0, length), wave(length);
    if (const float cents = layer["vib"].Float())
        for (size_t i = 0; i < length; ++i) hertz[i] *= std::exp2(cents / 1200 * SinTurns(layer["vibhz"].Float(6) * float(i) / SampleRate));
    if (const double octaves = layer["wander"].Double()) Stray(hertz, octaves, layer["rate"].Double(4), dice);
    double phase = 0;
    // Adding up the frequency sample by sample keeps the wave unbroken while the pitch moves. The
    // wrapping leaves 0 to 1, which suits ToSine. The same buffer is used again, so no frequency
    // can be read from it after this.
    for (float& f : hertz) {  // from here on turns
        phase += double(f) * pitch / SampleRate;
        phase -= std::floor(phase);
        f = float(phase);
    }

    if (layer["k"].Text() == "fm") {
        // The index is in radians and is turned into turns here. With a "modt" shorter than "t"
        // the tone gets purer as it fades.
        Wave depth(length, layer["index"].Float(2) / float(2 * std::numbers::pi));
        Shape(depth, rise, hold, layer["modt"].Double(t60));
        const double ratio = layer["ratio"].Double(1.41);
        double turns = 0;
        for (size_t i = 0; i < length; ++i) {
            // The modulator moves by ratio times what the carrier moved. Where the carrier has
            // wrapped, the lost turn is added back: from 0.95 to 0.05 is a step of 0.1, and not of
            // -0.9.
            turns += i ? ratio * (hertz[i] - hertz[i - 1] + (hertz[i] < hertz[i - 1])) : ratio * hertz[i];
            turns -= std::floor(turns);
            // The modulation can pull the turns below zero, which ToSine doesn't take. Eight whole
            // turns change nothing in the sine and keep the sum positive up to an index of about
            // 50.
            wave[i] = SinTurns(hertz[i] + depth[i] * SinTurns(float(turns)) + 8);
        }
    } else {
        const float tilt = layer["tilt"].Float(1);
        std::vector<float> levels;
        // A list names the harmonics that sound: [1, 3, 5] with a tilt of 1 gives levels of 1, 0,
        // 1/3, 0 and 1/5. A plain number means all harmonics up to it.
        if (layer["harm"].IsList())
            for (const Json& h : layer["harm"]) {
                levels.resize(std::max(levels.size(), size_t(std::max(1, h.Int()))));
                levels[size_t(std::max(1, h.Int())) - 1] = std::pow(h.Float(1), -tilt);
            }
        else
            for (int h = 1; h <= layer["harm"].Int(1); ++h) levels.push_back(std::pow(float(h), -tilt));
        for (size_t i = 0; i < length; ++i) {
            // As in Blow, 2 cos x leads from one harmonic to the next, so just two sines are
            // worked out per sample.
            const float twice = 2 * SinTurns(hertz[i] + 0.25f);
            float sine = SinTurns(hertz[i]), before = 0, sum = 0;
            for (const float level : levels) {
                sum += level * sine;
                const float next = twice * sine - before;
                before = sine;
                sine = next;
            }
            wave[i] = sum;
        }
    }
    Shape(wave, rise, hold, t60);
    return wave;
}

Wave MakeGrains(const SoundTables& tables, const Json& layer, Dice& dice, double pitch, double loop) {
    const double span = layer["over"].Double(loop);
    // Without a fixed "n" the count follows the length: 12 per second over 6 seconds are 72
    // grains.
    const int count = layer["n"].Int() ? layer["n"].Int() : int(layer["per"].Double() * span);
    const double early = layer["early"].Double(1), even = layer["even"].Double(), spread = layer["spread"].Double(0.3);
    // The extra 1.5 seconds let the last grains ring out. What lasts longer is cut by the bound in
    // the inner loop.
    Wave wave(Samples(span + 1.5));
    for (int i = 0; i < count; ++i) {
        // With "even", grains sit on a regular grid and stray by up to half of that share of a
        // step. Otherwise an "early" above 1 crowds them at the start: at 2, a throw of 0.5 lands
        // at a quarter of the span. A time below zero becomes 0 in Samples.
        const double at = even ? span * (i + even * dice.Uniform(-0.5f, 0.5f)) / count : span * std::pow(dice.Uniform(), early);
        const Wave grain = MakeLayer(tables, layer["of"], dice, pitch * std::exp2(spread * dice.Uniform(-1, 1)));
        const double level = std::pow(dice.Uniform(0.15f, 1), layer["uneven"].Double(1.5)) * (1 - layer["fade"].Double() * at / span);
        const size_t from = Samples(at);
        for (size_t k = 0; k < grain.size() && from + k < wave.size(); ++k) wave[from + k] += grain[k] * float(level);
    }
    while (wave.size() > 100 && std::abs(wave.back()) <= 1e-5f) wave.pop_back();
    return wave;
}

/// The band's instruments, notes one after another.
Wave MakeNotes(const SoundTables& tables, const Json& layer, Dice& dice, double pitch) {
    const Json& instrument = tables.Instrument(layer["of"].Text());
    const std::vector<Biquad> body = Body(instrument["body"]);
    const std::string_view text = layer["p"].Text();
    Wave wave;
    int index = 0;
    for (size_t at = 0; at < text.size(); ++index) {
        const size_t end = std::min(text.find(' ', at), text.size());
        // A "-" is a rest: nothing is added, but index still counts it, so the next note comes a
        // step later.
        if (const std::string_view name = text.substr(at, end - at); name != "-") {
            const double midi = ReadLine(name, 1, "note").at(0).pitch;
            Wave note = PlayNote(instrument,
                                 {Hertz(midi) * pitch, layer["v"].Double(0.6), layer["len"].Double(0.3), layer["off"].Double(0.6)}, dice);
            Filter(body, note);
            // The volume drops by an eighth of "soften" per step: at 1, the fifth note has half
            // the level.
            Add(wave, Samples(index * layer["step"].Double(0.08)), note, 1 - layer["soften"].Double() * index / 8);
        }
        at = end + 1;
    }
    return wave;
}

/// Takes the end that nobody hears, and fades the last bit.
void CutSilence(Stereo& sound) {
    float peak = 0;
    for (const float s : sound.samples) peak = std::max(peak, std::abs(s));
    size_t last = sound.samples.size();
    while (last > 2 && std::abs(sound.samples[last - 1]) <= peak * 0.002f) --last;
    // Rounding up keeps the frame whose left sample was the last one heard. Silence from end to
    // end leaves one frame, for which the fade has no length.
    sound.Resize((last + 1) / 2);
    const size_t frames = sound.Frames(), edge = std::min<size_t>(frames / 3, 600);
    for (size_t i = 0; i < edge; ++i)
        for (size_t side = 0; side < 2; ++side) sound.samples[2 * (frames - 1 - i) + side] *= float(i) / float(edge);
}

}  // namespace

SoundTables SoundTables::Load(const std::string& folder) { return {LoadJson(folder + "/sounds.json"), LoadJson(folder + "/music.json")}; }

const Json& SoundTables::Instrument(std::string_view name) const {
    const Json& found = (*music)["instruments"][name];
    if (!found.IsObject()) throw std::runtime_error("no instrument \"" + std::string(name) + '"');
    return found;
}

Wave MakeLayer(const SoundTables& tables, const Json& layer, Dice& dice, double pitch, double loop) {
    const std::string_view kind = layer["k"].Text();
    // Without a "hold" of its own, a layer in a loop sounds through all of it, and one outside a
    // loop starts to fall right after its rise.
    const double rise = layer["rise"].Double(0.001), hold = layer["hold"].Double(loop), t60 = layer["t"].Double(0.2);
    const size_t length = Samples(rise + hold + t60 * 1.02) + 8;
    Wave wave;
    if (kind == "modes") wave = MakeModes(tables, layer, dice, pitch, rise, t60, length);
    else if (kind == "noise") wave = MakeNoise(layer, dice, pitch, rise, hold, t60, length);
    else if (kind == "tone" || kind == "fm") wave = MakeTone(layer, dice, pitch, rise, hold, t60, length);
    else if (kind == "grains") wave = MakeGrains(tables, layer, dice, pitch, loop);
    else if (kind == "note") wave = MakeNotes(tables, layer, dice, pitch);
    else throw std::runtime_error("no kind of layer \"" + std::string(kind) + '"');

    if (const Json& wobble = layer["wob"]; wobble.size()) {
        const float depth = wobble[0].Float();
        const Wave curve = Wander(wave.size(), wobble[1].Double(), dice);
        // At a depth of 1 the factor wanders from -0.3 to 1.3 and is cut at 0, so the layer falls
        // silent at times. A depth of 0 leaves it as it is.
        for (size_t i = 0; i < wave.size(); ++i) wave[i] *= std::clamp(1 - depth + depth * (0.5f + 0.8f * curve[i]), 0.0f, 2.0f);
    }
    Filter(Body(layer["eq"]), wave);
    // With a drive of 4, quiet samples are doubled and loud ones stay below 0.5. This comes after
    // "eq" and before "g", so the filter changes what is distorted while the gain doesn't.
    if (const float drive = layer["drive"].Float())
        for (float& s : wave) s = std::tanh(s * drive) / std::sqrt(drive);
    const float gain = Gain(layer["g"].Double());
    for (float& s : wave) s *= gain;
    return wave;
}

// One mono mix of the layers at their times. Room, pan, "like" and levelling belong to MakeSound
// and aren't applied here.
Wave MakeHit(const SoundTables& tables, std::string_view sound, Dice& dice) {
    Wave wave;
    for (const Json& layer : (*tables.sounds)["sounds"][sound]["layers"])
        Add(wave, Samples(layer["at"].Double()), MakeLayer(tables, layer, dice));
    if (wave.empty()) throw std::runtime_error("no sound \"" + std::string(sound) + '"');
    return wave;
}

Stereo MakeSound(const SoundTables& tables, std::string_view name, int take) {
    const Json& all = (*tables.sounds)["sounds"];
    const Json& sound = all[name];
    Dice dice(name, uint32_t(take));
    const double loop = sound["loop"].Double(), vary = sound["vary"].Double(loop ? 0 : 0.05);
    // Take 0 has the written pitch and uses no throw for it. Others stray by up to 5% unless told
    // otherwise, and loops stay put.
    const double pitch = sound["pitch"].Double(1) * (take ? 1 + vary * dice.Uniform(-1, 1) : 1);

    std::vector<const Json*> layers;
    // Only the layers of the other sound are borrowed, and not its pitch, room or level. They come
    // before the sound's own, which fixes their throws.
    if (sound.Has("like"))
        for (const Json& layer : all[sound["like"].Text()]["layers"]) layers.push_back(&layer);
    for (const Json& layer : sound["layers"]) layers.push_back(&layer);
    if (layers.empty()) throw std::runtime_error("sound \"" + std::string(name) + "\" has no layers");

    const size_t looped = Samples(loop + Tail);
    Stereo out(loop ? looped : 0);
    for (const Json* layer : layers) {
        // Pan runs from -1 to 1 and becomes an angle from 0 to a quarter circle. Both sides get
        // 0.71 in the middle, so the power stays the same across the width.
        const double pan = ((*layer)["pan"].Double() + 1) * std::numbers::pi / 4;
        const size_t at = Samples((*layer)["at"].Double());
        Wave left = MakeLayer(tables, *layer, dice, pitch, loop ? loop + Tail : 0), right = left;
        float gains[2] = {float(std::cos(pan)), float(std::sin(pan))};
        if ((*layer)["wide"].Bool()) {  // a second throw of the dice for the other ear
            right = MakeLayer(tables, *layer, dice, pitch, loop ? loop + Tail : 0);
            // A second throw can give another length, as grains lose their silent end, and the
            // mixing below reads both sides by the length of the left.
            right.resize(left.size());
            gains[1] = 0.7f;
        }
        if (!loop && out.Frames() < at + left.size()) out.Resize(at + left.size());
        for (size_t i = 0; i < left.size() && at + i < out.Frames(); ++i) {
            out.samples[2 * (at + i)] += left[i] * gains[0];
            out.samples[2 * (at + i) + 1] += right[i] * gains[1];
        }
    }
    if (const float wet = sound["room"].Float(0.12f)) {
        // Half a second of silence gives the room time to die away. A loop already has its tail
        // for that.
        if (!loop) out.Resize(out.Frames() + SampleRate / 2);
        const Stereo room = Room(out, sound["roomt"].Double(0.45), 0.011);
        for (size_t i = 0; i < out.samples.size(); ++i) out.samples[i] += wet * room.samples[i];
    }
    const Biquad rumble[] = {Biquad::Make(Biquad::High, 30, 0.7)};
    Filter(rumble, out);

    if (loop) {
        const size_t length = Samples(loop), fade = Samples(Tail);
        // The tail fades out over the beginning as that fades in. Sine and cosine keep the power
        // steady, since their squares add up to 1. The first sample becomes the one that followed
        // the last of the loop, so the seam is unbroken.
        for (size_t i = 0; i < fade; ++i) {
            const double u = double(i) / double(fade) * std::numbers::pi / 2;
            for (size_t side = 0; side < 2; ++side) {
                float& sample = out.samples[2 * i + side];
                sample = sample * float(std::sin(u)) + out.samples[2 * (length + i) + side] * float(std::cos(u));
            }
        }
        out.Resize(length);
    } else {
        CutSilence(out);
    }

    double group = 0;
    // The first prefix that fits decides, so a longer one has to stand before a shorter one that
    // it begins with.
    for (const Json& row : (*tables.sounds)["groups"])
        if (name.starts_with(row[0].Text())) {
            group = row[1].Double();
            break;
        }
    const Loudness loudness = Measure(out, 0.1);
    float peak = 1e-9f;
    for (const float s : out.samples) peak = std::max(peak, std::abs(s));
    // Loops are set by their whole loudness and other sounds by their loudest tenth of a second.
    // With a group of -20, a "db" of 3 and a measured -30, the gain is 13 dB, about 4.5 times.
    const float gain = Gain(group + sound["db"].Double() - (loop ? loudness.whole : loudness.top));
    // The gain gives way where the peak would pass -2 dB, so a sound with sharp peaks may end up
    // quieter than its group asks.
    Amplify(out, std::min(gain, Gain(-2) / peak));
    return out;
}

}  // namespace content
