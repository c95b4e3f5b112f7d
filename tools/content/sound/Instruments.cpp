/*
 * Turns one note into a mono wave by one of three models, chosen by the instrument's "model".
 * Pluck and Strike add up decaying sines with AddModes, while Blow runs harmonics under a loudness
 * curve that it works out in blocks of eight samples. All three let the wave go on past the
 * written length while the note dies away, and end it at zero. Loudness mainly changes the colour
 * and the click, so balancing notes is left to the caller, as is filtering with the chain that
 * Body makes. The models draw from the Dice in a fixed order, which decides how a note comes out.
 */
#include "tools/content/sound/Instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>

namespace content {
namespace {

/// Past its written length the note falls by 60 dB in `off` seconds.
void Damper(Wave& wave, double seconds, double off) {
    const double step = std::pow(10, -3 / (off * SampleRate));
    double level = 1;
    for (size_t i = Samples(seconds); i < wave.size(); ++i, level *= step) wave[i] *= float(level);
    // The last 4 ms go down to exactly zero, because at the end of the buffer the tone may still
    // be ringing and would click.
    const size_t edge = std::min<size_t>(wave.size(), SampleRate / 250);
    for (size_t i = 0; i < edge; ++i) wave[wave.size() - 1 - i] *= float(i) / float(edge);
}

void FadeIn(Wave& wave, double seconds) {
    const size_t count = std::min(wave.size(), Samples(seconds));
    for (size_t i = 0; i < count; ++i) wave[i] *= float(i) / float(count);
}

/// What a finger or a mallet sounds like by itself.
void AddClick(Wave& wave, Dice& dice, double length, double hertz, double q, double rise, double fall, double level) {
    // The click is never longer than the wave, which keeps the adding below within bounds. It is
    // shaped after the filter, so the filter can't soften its start.
    Wave click = dice.Noise(std::min(wave.size(), Samples(length)));
    const Biquad band[] = {Biquad::Make(Biquad::Band, hertz, q)};
    Filter(band, click);
    Shape(click, rise, 0, fall);
    for (size_t i = 0; i < click.size(); ++i) wave[i] += click[i] * float(level);
}

/// Plucked string: partials of a stiff string, weaker where the finger plucks, two planes of swinging.
Wave Pluck(const Json& p, const Note& note, Dice& dice) {
    // Partials stop near 15 kHz: at 440 Hz there are at most 34 of them, and at 262 Hz the default
    // of 40 holds. Even the highest notes keep two.
    const int count = std::max(2, std::min(p["partials"].Int(40), int(15000 / note.hertz)));
    // Higher strings ring for less time: with the default of 0.55, an octave up lasts about 0.68
    // times as long. 262 Hz is where "ring" holds as written.
    const double ring = p["ring"].Double() * std::pow(note.hertz / 262, -p["ringfall"].Double(0.55));
    const double cut = p["bright"].Double() * (0.55 + 0.75 * note.loudness), at = p["at"].Double() + dice.Uniform(-0.01f, 0.01f);
    const double detune = std::exp2(p["pair"].Double(0.6) / 1200), second = p["second"].Double(0.38);
    std::vector<Mode> modes;
    double power = 0;
    for (int k = 1; k <= count; ++k) {
        const double hertz = k * note.hertz * std::sqrt(1 + p["stiff"].Double() * k * k),
                     t60 = ring / (1 + p["damp"].Double() * std::pow(k - 1, 0.9));
        // A partial is silent if the string is plucked where it stands still: with "at" at 0.25,
        // every fourth one is missing. The small throw added to "at" makes repeated notes differ.
        const double level = std::abs(std::sin(std::numbers::pi * k * at)) / std::pow(k, p["tilt"].Double(1)) * std::exp(-hertz / cut);
        power += level * level;
        // Each partial is a pair, slightly detuned around the true pitch so that it beats. The
        // louder one dies sooner and the quieter one rings on, which makes a quick fall followed
        // by a slow one.
        modes.push_back({hertz / std::sqrt(detune), level * 0.72, t60 * 0.62});
        modes.push_back({hertz * std::sqrt(detune), level * second, t60 * 1.3});
    }
    // The summed squares are brought to a fixed size, so neither more partials nor a brighter tone
    // changes the level much.
    for (Mode& mode : modes) mode.level /= std::sqrt(power);

    const double off = std::min(p["off"].Double(0.5), note.longestOff);
    Wave wave(Samples(std::min(note.seconds + off, ring * 1.1)));
    AddModes(modes, wave);
    if (const double click = p["click"].Double())
        AddClick(wave, dice, 0.03, p["clickhz"].Double(1800), 0.8, 0.0005, 0.018, click * (0.4 + note.loudness));
    FadeIn(wave, 0.0012);
    Damper(wave, note.seconds, off);
    return wave;
}

/// Struck bar, tine or bell: a table of modes [ratio, level, t60]; harder strokes wake the upper ones.
Wave Strike(const Json& p, const Note& note, Dice& dice) {
    const double scale = std::pow(note.hertz / 440, -p["ringfall"].Double(0.6)), rough = p["rough"].Double();
    // "beat" is in hertz for the lowest mode and becomes a ratio here: 2 at 440 Hz pairs 440 with
    // 442, and the mode of ratio 2 pairs 880 with 884. hard goes from about 0.21 at no loudness to
    // 1.4 at full.
    const double hard = std::pow(0.35 + 0.9 * note.loudness, 1.5), beat = p["beat"].Double() / note.hertz;
    std::vector<Mode> modes;
    double longest = 0;
    for (const Json& row : p["modes"]) {
        const double ratio = row[0].Double() * (1 + dice.Uniform(-1, 1) * rough), t60 = row[2].Double() * scale;
        const double level = row[1].Double() * (row[0].Double() > 1.5 ? hard : 1) * dice.Uniform(0.88f, 1.12f);
        modes.push_back({ratio * note.hertz, level * (beat ? 0.7 : 1), t60});
        if (beat) modes.push_back({ratio * (1 + beat) * note.hertz, level * 0.45, t60 * 1.1});  // bells: every mode is a pair that beats
        longest = std::max(longest, modes.back().t60);
    }
    // With the default of 9 seconds a note rings nearly freely, and the longest mode usually sets
    // the length.
    const double off = std::min(p["off"].Double(9), note.longestOff);
    Wave wave(Samples(std::min(longest * 1.05, note.seconds + off)));
    AddModes(modes, wave);
    if (const double click = p["click"].Double())
        AddClick(wave, dice, 0.04, p["clickhz"].Double(1200), 1, 0.0004, p["clicklen"].Double(0.016), click * (0.3 + note.loudness));
    FadeIn(wave, 0.0008);
    Damper(wave, note.seconds, off);
    return wave;
}

/// Sustained tone: harmonics from two tables (low and high register), darker while soft; reeds in pairs.
Wave Blow(const Json& p, const Note& note, Dice& dice) {
    const double rise = p["rise"].Double() * (note.tied ? 0.45 : 1), off = std::min(p["off"].Double(), note.longestOff);
    constexpr size_t Lanes = 8;  // loudness and pitch are worked out once for so many samples
    // There is always one block more than the whole ones, to cover the rest: 20 samples take 3
    // blocks, and the surplus is cut off later.
    const size_t n = Samples(note.seconds + off), blocks = n / Lanes + 1;

    // Levels of the harmonics: full, and while played softly.
    const Json &low = p["low"], &high = p["high"];
    const double midi = 12 * std::log2(note.hertz / 440) + 69;
    // How far the note lies between the registers: with tables written for 60 and 72, a note of 66
    // takes half of each. The mixing is done in decibels.
    const double mix = std::clamp((midi - low[0].Double()) / (high[0].Double() - low[0].Double()), 0.0, 1.0),
                 softness = p["softness"].Double(4);
    std::vector<std::array<float, 2>> harmonics;  // soft, and what loudness adds
    double power = 0;
    for (size_t k = 0; k < low[1].size() && double(k + 1) * note.hertz < 15000; ++k) {
        const double level = std::pow(10, (low[1][k].Double() * (1 - mix) + high[1][k].Double() * mix) / 20),
                     soft = level * std::exp(-double(k) / softness);
        power += level * level;
        harmonics.push_back({float(soft), float(level - soft)});
    }
    const size_t reeds = std::max<size_t>(1, p["reeds"].size());
    // Reeds start at chance phases and add up by power, hence the root. The lower bound avoids a
    // division by zero if no harmonic fits below 15 kHz.
    const float norm = float(1 / std::sqrt(std::max(power, 1e-9) * double(reeds)));

    // An entry stands for eight samples, so the rates are multiplied by Lanes to give 5 and 3 new
    // values a second. level has one entry more, since the samples of the last block are
    // interpolated towards it.
    Wave level = Wander(blocks + 1, 5 * Lanes, dice), cents = Wander(blocks, 3 * Lanes, dice), bright(blocks);
    const double vibrato = p["vib"].Double(), wait = p["vibwait"].Double(0.25), sag = p["sag"].Double(0.1), swell = p["swell"].Double();
    const double vibratoHz = p["vibhz"].Double(5.2) * (1 + 0.05 * dice.Uniform(-1, 1)), vibratoStart = dice.Uniform();
    const double drift = p["drift"].Double(2), scoop = note.tied ? 0 : p["scoop"].Double();
    for (size_t block = 0; block <= blocks; ++block) {
        const double t = double(block * Lanes) / SampleRate;
        double e = t < rise ? std::pow(t / rise, 1.5) : 1 - sag * std::min(1.0, (t - rise) / 1.5);
        if (t > note.seconds) e *= std::pow(10, -3 * (t - note.seconds) / off);
        // With a swell of 0.5 the factor starts at 0.7, reaches 1.2 in the middle of the note and
        // returns.
        if (swell) e *= 1 + swell * (std::sin(std::numbers::pi * std::min(1.0, t / std::max(note.seconds, 0.05))) - 0.6);
        level[block] = float(e * (1 + 0.05 * level[block]));
        // The extra round fills the last entry of level only; cents and bright end before it.
        if (block == blocks) break;
        cents[block] = float(drift * cents[block] - scoop * std::exp(-t / 0.03));
        if (vibrato && t > wait)
            cents[block] += float(vibrato * std::min(1.0, (t - wait) / 0.35)) * SinTurns(float(vibratoHz * t + vibratoStart));
        bright[block] = std::clamp(level[block] * float(0.35 + 0.75 * note.loudness), 0.0f, 1.0f);
    }

    Wave wave(blocks * Lanes);
    constexpr Eight Steps = {0, 1, 2, 3, 4, 5, 6, 7};
    for (size_t reed = 0; reed < reeds; ++reed) {
        const Json& row = p["reeds"][reed];
        const double pitch = note.hertz / SampleRate * std::exp2(row[0].Double() / 1200);
        const float share = float(row[1].Double(1)) * norm;
        double phase = dice.Uniform();
        for (size_t block = 0; block < blocks; ++block) {
            const double x = double(cents[block]) * (std::numbers::ln2 / 1200), step = pitch * (1 + x * (1 + x / 2));  // 2^(cents/1200)
            // A quarter turn ahead the sine is a cosine, so twice becomes 2 cos x. Then
            // sin((k+1)x) = 2 cos x sin kx - sin((k-1)x) gives each harmonic from two others,
            // starting with before = sin 0.
            Eight sine = float(phase) + Steps * float(step), twice = sine + 0.25f, before = 0, soft = 0, loud = 0;
            ToSine(sine);
            ToSine(twice);
            twice *= 2;
            phase += step * Lanes;
            // Keeping the phase below one turn keeps it precise as a float, however long the note
            // is.
            phase -= double(int(phase));
            for (const auto& harmonic : harmonics) {  // sin(k x) from the two before it
                soft += sine * harmonic[0];
                loud += sine * harmonic[1];
                const Eight next = twice * sine - before;
                before = sine;
                sine = next;
            }
            const Eight sum = share * (soft + bright[block] * loud);
            for (size_t i = 0; i < Lanes; ++i) wave[block * Lanes + i] += sum[i];
        }
    }
    wave.resize(n);

    if (const double breath = p["breath"].Double()) {
        Wave air = dice.Noise(n);
        const Biquad band[] = {Biquad::Make(Biquad::Band, p["breathhz"].Double(2500), 0.7)};
        Filter(band, air);
        const double step = std::exp(-1 / (0.04 * SampleRate));
        // The breath starts three times as strong and settles within about a tenth of a second.
        double start = 2;
        for (size_t i = 0; i < n; ++i, start *= step) wave[i] += air[i] * float(breath * (1 + start));
    }
    for (size_t i = 0; i < n; ++i) {
        const size_t block = i / Lanes;
        // Straight lines between the blocks avoid steps in loudness. This comes after the breath,
        // so that the air rises and dies with the tone.
        wave[i] *= level[block] + (level[block + 1] - level[block]) * float(i % Lanes) / Lanes;
    }
    const size_t edge = std::min<size_t>(n, 200);
    for (size_t i = 0; i < edge; ++i) wave[n - 1 - i] *= float(i) / float(edge);
    return wave;
}

}  // namespace

Wave PlayNote(const Json& instrument, const Note& note, Dice& dice) {
    const std::string_view model = instrument["model"].Text();
    if (model == "pluck") return Pluck(instrument, note, dice);
    if (model == "strike") return Strike(instrument, note, dice);
    if (model == "blow") return Blow(instrument, note, dice);
    throw std::runtime_error("instrument \"" + std::string(instrument.Name()) + "\": no model \"" + std::string(model) + '"');
}

std::vector<Biquad> Body(const Json& peaks) {
    std::vector<Biquad> chain;
    for (const Json& peak : peaks) {
        // With a q of 0 only the sign of the decibels counts: [200, -1, 0] takes away what is
        // below 200 Hz, and [5000, 0, 0] what is above 5 kHz.
        const double hertz = peak[0].Double(), decibels = peak[1].Double(), q = peak[2].Double();
        chain.push_back(q ? Biquad::Make(Biquad::Peak, hertz, q, decibels)
                          : Biquad::Make(decibels < 0 ? Biquad::High : Biquad::Low, hertz, 0.7));
    }
    return chain;
}

}  // namespace content
