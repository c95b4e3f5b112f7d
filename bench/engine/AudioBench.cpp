/*
 * Times the mixing of 64 voices into stereo blocks, beside a bare sum of the same clips. Both
 * benchmarks get their sound from Clips() and report through Tell(), so their figures can be
 * compared directly.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "engine/audio/AudioMixer.h"

using namespace engine;

namespace {

constexpr int Voices = 64;
constexpr uint32_t Frames = 512;  // what a device asks for at a time: 11.6 ms

std::vector<Ptr<AudioClip>> Clips() {
    std::vector<Ptr<AudioClip>> clips;
    for (int i = 0; i < Voices; ++i) {
        std::vector<int16_t> samples(44100 * 2);
        // A sawtooth between -400 and 399 that climbs by 7 a sample for the first voice and by 70
        // for the last.
        for (size_t k = 0; k < samples.size(); ++k) samples[k] = int16_t((k * size_t(7 + i)) % 800 - 400);
        clips.push_back(AudioClip::FromSamples("clip", samples));
    }
    return clips;
}

void Tell(benchmark::State& state) {
    state.SetItemsProcessed(state.iterations() * Voices * Frames);
    // Seconds of sound made per second of work, turned upside down: a block of 11.6 ms mixed in
    // 0.116 ms gives 0.01.
    state.counters["share of a core"] =
        benchmark::Counter(double(state.iterations()) * Frames / 44100, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

/// The least that anybody must do: every sample read, made as loud as it is, and added.
void PlainSum(benchmark::State& state) {
    const auto clips = Clips();
    std::vector<float> out(Frames * 2);
    size_t at = 0;
    for (auto _ : state) {
        std::fill(out.begin(), out.end(), 0.0f);
        for (const auto& clip : clips) {
            const int16_t* from = clip->Samples() + at * 2;
            for (size_t i = 0; i < out.size(); ++i) out[i] += float(from[i]) * 0.00001f;
        }
        benchmark::DoNotOptimize(out.data());
        benchmark::ClobberMemory();
        // Keeps the start below 43,588, so that a block of 512 frames still ends within the clip's
        // 44,100.
        at = (at + Frames) % (44100 - Frames);
    }
    Tell(state);
}
BENCHMARK(PlainSum);

/// 64 looping voices at their own speed, at others, and in a room that answers.
void MixVoices(benchmark::State& state) {
    const auto clips = Clips();
    AudioMixer mixer;
    mixer.AddVolume("EffectVolume", -6);
    mixer.AddGroup("Sfx", "EffectVolume");
    if (state.range(1)) mixer.SetRoom(0.5f, 0.8f);
    // When bent, pitches run from 0.9 to 1.089, so no voice shares its speed with another.
    for (int i = 0; i < Voices; ++i)
        mixer.Play(
            clips[size_t(i)],
            {.volume = 0.3f, .pitch = state.range(0) ? 0.9f + 0.003f * float(i) : 1, .pan = float(i) / 64, .loop = true, .group = 0});
    std::vector<float> out(Frames * 2);
    for (auto _ : state) {
        mixer.Mix(out.data(), Frames);
        benchmark::DoNotOptimize(out.data());
    }
    Tell(state);
}
BENCHMARK(MixVoices)->ArgNames({"bent", "room"})->Args({0, 0})->Args({1, 0})->Args({0, 1});

}  // namespace
