/*
 * Makes and treats buffers of samples: seeded chance, decaying sines, envelopes, curves,
 * second-order filters, a room and the measuring of loudness. Shape, the filters, Amplify and
 * SoftClip change the caller's buffer in place, so their order matters. AddModes adds to what is
 * already there, and Room returns the reverberation alone for the caller to mix in. Filters start
 * from silence at every call, so a sound has to be passed whole and not in pieces. Whatever takes
 * a Dice moves it on, and one more throw changes the throws that come later.
 */
#include "tools/content/sound/Blocks.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace content {
namespace {

constexpr double Tau = 2 * std::numbers::pi;
// In exp(-Fall60 * t / t60) this gives 0.001 at t = t60, which is 60 dB down.
constexpr double Fall60 = 6.907755;  // ln 1000

using Pair = double __attribute__((ext_vector_type(2)));  // left and right, filtered at once

/// N filters in one pass. They work on different samples at the same time, which hides how long each takes.
template <size_t N>
void FilterPass(const Biquad* chain, float* samples, size_t frames) {
    Pair z1[N] = {}, z2[N] = {};
    for (size_t i = 0; i < frames; ++i) {
        Pair x = {samples[2 * i], samples[2 * i + 1]};
        // What one filter gives, the next one takes within the same frame, so splitting a chain
        // into several passes keeps its order and effect.
        for (size_t k = 0; k < N; ++k) {
            const Biquad& f = chain[k];
            const Pair y = x * f.b0 + z1[k];
            z1[k] = x * f.b1 - y * f.a1 + z2[k];
            z2[k] = x * f.b2 - y * f.a2;
            x = y;
        }
        samples[2 * i] = float(x.x);
        samples[2 * i + 1] = float(x.y);
    }
}

}  // namespace

float Gain(double decibels) { return float(std::pow(10, decibels / 20)); }
double Hertz(double midi) { return 440 * std::exp2((midi - 69) / 12); }

// ---- chance ----

Dice::Dice(std::string_view seed, uint32_t take) : state(0xCBF29CE484222325u) {
    // FNV-1a over the bytes of the seed. The cast keeps the result the same whether char is signed
    // or not.
    for (const char c : seed) state = (state ^ uint8_t(c)) * 0x100000001B3u;
    state += take;
}

// SplitMix64: the state goes up by an odd step and so meets all 2^64 values before it repeats. The
// mixing below makes unlike numbers even of the neighbouring states that two takes start from.
uint64_t Dice::Next() {
    uint64_t z = state += 0x9E3779B97F4A7C15u;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
    z = (z ^ z >> 27) * 0x94D049BB133111EBu;
    return z ^ z >> 31;
}

/// Four even throws make a bell curve that no ear tells from the true one.
float Dice::Normal() {
    // One throw is cut into four numbers of 16 bits. Their sum averages 131070 and has a deviation
    // of 65536 / sqrt(3), so the factor brings the deviation to 1. No result lies beyond about
    // 3.46.
    const uint64_t r = Next();
    const int sum = int(r & 0xFFFF) + int(r >> 16 & 0xFFFF) + int(r >> 32 & 0xFFFF) + int(r >> 48);
    return float(sum - 131070) * (1.7320508f / 65536);
}

Wave Dice::Noise(size_t length) {
    Wave out(length);
    for (float& sample : out) sample = Normal();
    return out;
}

// ---- tones and their shape ----

void AddModes(std::span<const Mode> modes, Wave& out) {
    constexpr size_t Step = 64;
    double loudest = 0;
    for (const Mode& mode : modes) loudest = std::max(loudest, std::abs(mode.level));
    for (const Mode& mode : modes) {
        // If every level is 0, all modes are skipped here, so the division by loudest below never
        // meets a zero.
        if (mode.hertz >= 17000 || std::abs(mode.level) <= 1e-5) continue;
        // The first steps by hand, and from then on every block is the first one turned and made quieter.
        const std::complex<double> turn = std::exp(std::complex<double>(-Fall60 / (mode.t60 * SampleRate), Tau * mode.hertz / SampleRate));
        float sine[Step], cosine[Step];
        std::complex<double> now = 1;
        for (size_t i = 0; i < Step; ++i, now *= turn) {
            sine[i] = float(now.imag());
            cosine[i] = float(now.real());
        }
        // After 64 turns, now is the step from one block to the next. It then starts again as the
        // bare level, with no imaginary part, so the sine begins at zero.
        const std::complex<double> block = now;
        now = mode.level;
        // A mode as loud as the loudest runs for 1.5 t60, which is 90 dB. One with a tenth of that
        // level is 20 dB down already, and about 1.17 t60 will do.
        const double heard = mode.t60 * (1 + std::log10(std::abs(mode.level) / loudest) / 3 + 0.5);  // down to 90 dB below the loudest
        const size_t end = std::min(out.size(), Samples(std::max(heard, 0.001)));
        for (size_t at = 0; at < end; at += Step, now *= block) {
            const float re = float(now.real()), im = float(now.imag());
            float* __restrict target = out.data() + at;
            if (const size_t count = std::min(Step, out.size() - at); count == Step) {
                for (size_t i = 0; i < Step; ++i) target[i] += re * sine[i] + im * cosine[i];
            } else {
                for (size_t i = 0; i < count; ++i) target[i] += re * sine[i] + im * cosine[i];
            }
        }
    }
}

void Shape(Wave& wave, double rise, double hold, double t60) {
    // The least rise of 0.1 ms keeps the division below from meeting a zero. A rise of 0.01 s
    // takes 441 samples and is halfway up near sample 220.
    const size_t up = std::min(wave.size(), size_t(std::max(rise, 1e-4) * SampleRate));
    for (size_t i = 0; i < up; ++i)
        wave[i] *= float(0.5 - 0.5 * std::cos(std::numbers::pi * double(i) / SampleRate / std::max(rise, 1e-4)));
    const double step = std::exp(-Fall60 / (t60 * SampleRate));
    double level = 1;
    for (size_t i = std::max(up, Samples(rise + hold)); i < wave.size(); ++i, level *= step) wave[i] *= float(level);
}

Wave Glide(std::span<const double> values, size_t length) {
    Wave out(length, float(values[0]));
    if (values.size() < 2 || length < 2) return out;
    for (size_t part = 0; part + 1 < values.size(); ++part) {
        // The last value lands on the last sample: {100, 400} over 3 samples gives 100, 200, 400.
        // With more values than samples some parts have no length and are skipped. Values that are
        // joined must share a sign and not be zero, because the step is a root of their ratio.
        const size_t parts = values.size() - 1, from = part * (length - 1) / parts, to = (part + 1) * (length - 1) / parts;
        if (to == from) continue;
        double value = values[part];
        const double step = std::pow(values[part + 1] / values[part], 1 / double(to - from));
        for (size_t i = from; i <= to; ++i, value *= step) out[i] = float(value);
    }
    return out;
}

Wave Wander(size_t length, double rate, Dice& dice) {
    Wave out(length);
    const double step = rate / SampleRate;
    float from = dice.Uniform(-1, 1), to = dice.Uniform(-1, 1);
    double u = 0;
    for (float& sample : out) {
        // The curve is flat where it meets a thrown value, so the pieces join without a corner.
        sample = from + (to - from) * float(u * u * (3 - 2 * u));
        for (u += step; u >= 1; u -= 1) {
            from = to;
            to = dice.Uniform(-1, 1);
        }
    }
    return out;
}

// ---- filters ----

Biquad Biquad::Make(Kind kind, double hertz, double q, double decibels) {
    // The frequency is held to 47% of the sample rate, since sin(w) reaches zero at half of it. q
    // is a divisor and must not be zero.
    const double w = Tau * std::min(hertz, 0.47 * SampleRate) / SampleRate, c = std::cos(w), al = std::sin(w) / (2 * q);
    // Half the decibels, because the full gain of Peak and Shelf is g * g: 12 dB makes g about 2
    // and the gain about 4.
    const double g = std::pow(10, decibels / 40);
    double b0, b1, b2, a0 = 1 + al, a1 = -2 * c, a2 = 1 - al;
    switch (kind) {
        case Low:
            b0 = b2 = (1 - c) / 2, b1 = 1 - c;
            break;
        case High:
            b0 = b2 = (1 + c) / 2, b1 = -1 - c;
            break;
        case Band:
            b0 = al, b1 = 0, b2 = -al;
            break;
        case Peak:
            b0 = 1 + al * g, b1 = -2 * c, b2 = 1 - al * g;
            a0 = 1 + al / g, a2 = 1 - al / g;
            break;
        case Shelf: {
            const double r = 2 * std::sqrt(g) * al;
            b0 = g * (g + 1 + (g - 1) * c + r), b1 = -2 * g * (g - 1 + (g + 1) * c), b2 = g * (g + 1 + (g - 1) * c - r);
            a0 = g + 1 - (g - 1) * c + r, a1 = 2 * (g - 1 - (g + 1) * c), a2 = g + 1 - (g - 1) * c - r;
            break;
        }
    }
    return {b0 / a0, b1 / a0, b2 / a0, a1 / a0, a2 / a0};
}

void Filter(std::span<const Biquad> chain, Wave& wave) {
    for (const Biquad& f : chain) {
        double z1 = 0, z2 = 0;
        for (float& sample : wave) {
            const double x = sample, y = f.b0 * x + z1;
            z1 = f.b1 * x - f.a1 * y + z2;
            z2 = f.b2 * x - f.a2 * y;
            sample = float(y);
        }
    }
}

void Filter(std::span<const Biquad> chain, Stereo& sound) {
    while (!chain.empty()) {
        // A chain of 6 runs as a pass of 4 and then one of 2. FilterPass needs its count as a
        // template argument, hence the table.
        const size_t count = std::min<size_t>(chain.size(), 4);
        constexpr void (*passes[])(const Biquad*, float*, size_t) = {FilterPass<1>, FilterPass<2>, FilterPass<3>, FilterPass<4>};
        passes[count - 1](chain.data(), sound.samples.data(), sound.Frames());
        chain = chain.subspan(count);
    }
}

void Sweep(Wave& wave, Biquad::Kind kind, const Wave& hertz, double q) {
    double z1 = 0, z2 = 0;
    Biquad f{};
    for (size_t i = 0; i < wave.size(); ++i) {
        // Coefficients are worked out at most once in 64 samples, and not again while the
        // frequency stands still. z1 and z2 live on through a change, so the filter doesn't start
        // afresh.
        if (i % 64 == 0 && (i == 0 || hertz[i] != hertz[i - 64])) f = Biquad::Make(kind, hertz[i], q);
        const double x = wave[i], y = f.b0 * x + z1;
        z1 = f.b1 * x - f.a1 * y + z2;
        z2 = f.b2 * x - f.a2 * y;
        wave[i] = float(y);
    }
}

// ---- the room ----

Stereo Room(const Stereo& sound, double t60, double size) {
    const size_t frames = sound.Frames();
    Stereo out(frames);
    const float* in = sound.samples.data();
    constexpr struct {
        double ms;
        float gain;
    } reflections[] = {{4.3, 0.5f}, {7.9, 0.42f}, {11.7, 0.36f}, {16.1, 0.3f}, {22.3, 0.24f}};
    for (size_t i = 0; i < std::size(reflections); ++i)
        for (size_t side = 0; side < 2; ++side) {
            // The right side comes 13% earlier or later by turns: the first reflection takes 189
            // samples on the left and 164 on the right. Every second reflection crosses to the
            // other side.
            const size_t delay = size_t(reflections[i].ms * (1 + 0.13 * double(side) * (i % 2 ? 1 : -1)) * SampleRate / 1000);
            const size_t from = (side + i) % 2;
            const float gain = reflections[i].gain * 0.7f;
            for (size_t n = delay; n < frames; ++n) out.samples[2 * n + side] += gain * in[2 * (n - delay) + from];
        }

    // Eight damped delay lines that feed each other. Eight lanes are eight lines.
    constexpr double ratios[8] = {1, 1.13, 1.27, 1.43, 1.61, 1.79, 1.97, 2.17};
    constexpr size_t Longest = 1 << 13;
    constexpr float Damp = 0.3f;
    size_t length[8];
    Eight gain, z = 0;
    for (int k = 0; k < 8; ++k) {
        // A line is a ring with a power of two as its size, so the masks below wrap any index,
        // even n - length before the first trip is over. A length must stay below that size.
        length[k] = std::min(size_t(ratios[k] * size * SampleRate) | 1, Longest - 1);
        // A longer line loses more per trip, so that all eight fall by 60 dB in t60. The factor 1
        // - Damp makes up for what the smoothing of z adds to low tones; high ones die sooner.
        gain[k] = float(std::pow(10, -3 * double(length[k]) / SampleRate / t60)) * (1 - Damp);
    }
    std::vector<float> lines(8 * Longest);
    for (size_t n = 0; n < frames; ++n) {
        Eight v;
        for (size_t k = 0; k < 8; ++k) v[k] = lines[k * Longest + ((n - length[k]) & (Longest - 1))];
        z = v * gain + z * Damp;
        const float even = z[0] + z[2] + z[4] + z[6], odd = z[1] + z[3] + z[5] + z[7];
        const float left = in[2 * n] * 0.35f, right = in[2 * n + 1] * 0.35f;
        const Eight feed = {left, right, left, right, left, right, left, right};
        // Taking a quarter of the sum from each of the eight mixes the lines without changing
        // their energy. The losses therefore come from gain and Damp alone, and the loop can't
        // build up.
        const Eight next = feed + z - (even + odd) * 0.25f;
        for (size_t k = 0; k < 8; ++k) lines[k * Longest + (n & (Longest - 1))] = next[k];
        out.samples[2 * n] += z[0] - z[2] + z[4] - z[6];
        out.samples[2 * n + 1] += z[1] - z[3] + z[5] - z[7];
    }
    return out;
}

// ---- levels ----

Loudness Measure(const Stereo& sound, double window) {
    // How loud each frequency seems: less below 38 Hz, 4 dB more above 1.5 kHz.
    const Biquad chain[] = {Biquad::Make(Biquad::High, 38, 0.5), {1.5308, -2.6510, 1.1691, -1.6636, 0.7125}};
    Stereo heard = sound;
    Filter(chain, heard);
    const size_t hop = std::max<size_t>(1, Samples(window) / 4);
    std::vector<double> power(heard.Frames() / hop + 1);
    for (size_t i = 0; i < heard.samples.size(); ++i) power[i / 2 / hop] += double(heard.samples[i]) * heard.samples[i];

    const auto level = [](double p) { return -0.691 + 10 * std::log10(p + 1e-12); };
    std::vector<double> windows;
    double top = -99;
    for (size_t i = 0; i < power.size(); ++i) {
        double sum = 0;
        // Windows are four hops long and start one hop apart. Past the end they count as silence,
        // so a sound shorter than the window measures quieter.
        for (size_t k = i; k < std::min(i + 4, power.size()); ++k) sum += power[k];
        sum /= double(hop * 4);
        top = std::max(top, level(sum));
        if (level(sum) > -70) windows.push_back(sum);
    }
    const auto mean = [&](double gate) {
        double sum = 0;
        size_t count = 0;
        for (const double p : windows)
            if (level(p) > gate) sum += p, ++count;
        return count ? level(sum / double(count)) : -99.0;
    };
    if (windows.empty()) return {-99, -99};
    // The inner mean sets a gate 10 dB below itself, and the outer one leaves out what is under
    // it. With equal numbers of windows at -20 and -40, the first mean is about -23, the gate -33
    // and the result -20.
    return {mean(mean(-70) - 10), top};
}

void Amplify(Stereo& sound, double gain) {
    for (float& sample : sound.samples) sample *= float(gain);
}

void SoftClip(Stereo& sound) {
    // The curve leaves the knee with a slope of 1, so there is no kink, and it never passes 0.88.
    // A sample of 1.0 becomes about 0.87.
    constexpr float Knee = 0.7f, Rest = 0.88f - Knee;
    for (float& sample : sound.samples)
        if (const float over = std::abs(sample) - Knee; over > 0) sample = std::copysign(Knee + Rest * std::tanh(over / Rest), sample);
}

}  // namespace content
