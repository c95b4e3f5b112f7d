#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace content {

// What sounds are put together from. Lengths are in samples, times in seconds, levels in decibels.

constexpr int SampleRate = 44100;

using Wave = std::vector<float>;  // one channel
struct Stereo {
    std::vector<float> samples;  // left, right, left ...

    Stereo() = default;
    explicit Stereo(size_t frames) : samples(frames * 2) {}
    size_t Frames() const { return samples.size() / 2; }
    void Resize(size_t frames) { samples.resize(frames * 2); }
};

inline size_t Samples(double seconds) { return seconds > 0 ? size_t(seconds * SampleRate) : 0; }
float Gain(double decibels);
double Hertz(double midi);

/// Chance by a seed, so that a sound comes out the same in every build.
class Dice {
public:
    explicit Dice(std::string_view seed, uint32_t take = 0);
    float Uniform(float low = 0, float high = 1) { return low + (high - low) * float(Next() >> 40) * 0x1p-24f; }
    int Below(int count) { return int((Next() >> 33) % uint64_t(count)); }
    float Normal();
    Wave Noise(size_t length);

private:
    uint64_t Next();
    uint64_t state;
};

/// One decaying sine: a * sin(2 pi f t) * 10^(-3 t / t60).
struct Mode {
    double hertz, level, t60;
};
void AddModes(std::span<const Mode> modes, Wave& out);

/// Raised-cosine rise, hold, then a fall of 60 dB in t60 seconds.
void Shape(Wave& wave, double rise, double hold, double t60);
/// `values` spread evenly over the length, joined geometrically.
Wave Glide(std::span<const double> values, size_t length);
/// A smooth random curve, about -1 to 1, with `rate` new values a second.
Wave Wander(size_t length, double rate, Dice& dice);

/// Second-order filter.
struct Biquad {
    double b0, b1, b2, a1, a2;

    enum Kind { Low, High, Band, Peak, Shelf /* all above f louder */ };
    static Biquad Make(Kind kind, double hertz, double q, double decibels = 0);
};
void Filter(std::span<const Biquad> chain, Wave& wave);
void Filter(std::span<const Biquad> chain, Stereo& sound);
/// A filter whose frequency moves with the wave.
void Sweep(Wave& wave, Biquad::Kind kind, const Wave& hertz, double q);

/// The sound of a small wooden room, without the sound itself.
Stereo Room(const Stereo& sound, double t60, double size = 0.019);

struct Loudness {
    double whole, top;  // LUFS of all that isn't silence, and of the loudest window
};
Loudness Measure(const Stereo& sound, double window = 0.4);
void Amplify(Stereo& sound, double gain);
/// Bends what is too loud so that nothing is cut off.
void SoftClip(Stereo& sound);

/// Eight samples at once.
using Eight = float __attribute__((ext_vector_type(8)));

/// Makes sin(2 pi turns) of any not too large positive number of turns, exact to 4e-6 and fast in loops. For float and Eight.
template <class T>
void ToSine(T& turns) {
    T x;  // -0.5 to 0.5, half a turn away
    if constexpr (std::is_same_v<T, Eight>) {
        using Ints = int __attribute__((ext_vector_type(8)));
        x = turns - __builtin_convertvector(__builtin_convertvector(turns, Ints), Eight) - 0.5f;
    } else {
        x = turns - float(int(turns)) - 0.5f;
    }
    const T folded = x > 0.25f ? 0.5f - x : x < -0.25f ? -0.5f - x : x, y = folded * folded;
    turns = -folded * (6.28318531f + y * (-41.3417022f + y * (81.6052491f + y * (-76.7058597f + y * 42.0586939f))));
}
inline float SinTurns(float turns) {
    ToSine(turns);
    return turns;
}

}  // namespace content
