/*
 * Drives the mixer and the limiter by hand and compares what comes out with numbers worked out
 * beforehand. Most mixers here run at 1000 Hz with clips of the same rate, so a clip value at full
 * level comes out as itself. Time moves with the frames asked for: Mix also gives the sound, Skip
 * just lets them pass, and both must leave a voice at the same place. Level changes are spread
 * over a block, so the size of a block matters to the expected values.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/audio/Audio.h"
#include "engine/audio/Limiter.h"

using namespace engine;

namespace {

/// A clip whose n-th frame is n + 1 to the left and its negative to the right, at 1 kHz: one frame is a millisecond.
Ptr<AudioClip> Stairs(int frames) {
    std::vector<int16_t> samples;
    for (int n = 0; n < frames; ++n) {
        samples.push_back(int16_t(n + 1));
        samples.push_back(int16_t(-n - 1));
    }
    return AudioClip::FromSamples("stairs", samples, 1000);
}

/// What comes out, as clip values: left side only.
std::vector<int> Mix(AudioMixer& mixer, uint32_t frames, int side = 0) {
    std::vector<float> out(frames * 2);
    mixer.Mix(out.data(), frames);
    std::vector<int> values;
    // Samples lie left, right, left, right, so side 0 or 1 picks the channel; 32768 undoes the
    // scaling to floats.
    for (uint32_t n = 0; n < frames; ++n) values.push_back(int(std::lround(out[2 * n + uint32_t(side)] * 32768)));
    return values;
}

using Values = std::vector<int>;

}  // namespace

TEST(AudioMixer, ALoopGoesRoundUntilItIsSwitchedOffAndThenPlaysToTheEnd) {
    AudioMixer mixer(1000);
    const auto clip = Stairs(8);
    // The end is exclusive: frames 2, 3 and 4 are repeated, and frame 5 is reached once the loop
    // is off.
    clip->SetLoop(2, 5);  // frames 3 4 5, then 3 again
    const Voice voice = mixer.Play(clip, {.loop = true});
    EXPECT_EQ(Mix(mixer, 10), (Values{1, 2, 3, 4, 5, 3, 4, 5, 3, 4}));
    mixer.SetLoop(voice, false);
    // Ten frames ended on value 4 in the third round, so the clip goes on with 5, leaves the loop
    // and falls silent after 8.
    EXPECT_EQ(Mix(mixer, 6), (Values{5, 6, 7, 8, 0, 0}));
    EXPECT_FALSE(mixer.IsAlive(voice));
}

TEST(AudioMixer, SpeedSeekingAndTimeAgreeWithAndWithoutADevice) {
    AudioMixer heard(1000), silent(1000);
    const auto clip = Stairs(100);
    const Voice a = heard.Play(clip, {.pitch = 1.5f, .start = 0.01f}), b = silent.Play(clip, {.pitch = 1.5f, .start = 0.01f});
    // 0.01 s is frame 10, which holds 11. Each step adds 1.5, giving 12.5, 14 and 15.5, and lround
    // takes halves away from zero.
    EXPECT_EQ(Mix(heard, 4), (Values{11, 13 /* 12.5 */, 14, 16 /* 15.5 */}));
    silent.Skip(4);
    for (AudioMixer* mixer : {&heard, &silent}) {
        const Voice voice = mixer == &heard ? a : b;
        // Four steps of 1.5 from frame 10 lead to frame 16.
        EXPECT_FLOAT_EQ(mixer->Time(voice), 0.016f);
        mixer->SetTime(voice, 0.0984f);  // between two frames: the nearest
        EXPECT_FLOAT_EQ(mixer->Time(voice), 0.098f);
    }
    // From frame 98, two steps of 1.5 lead to 101, past the 100 frames of the clip, so both voices
    // must end.
    Mix(heard, 2);
    silent.Skip(2);
    EXPECT_FALSE(heard.IsAlive(a));
    EXPECT_FALSE(silent.IsAlive(b));
}

TEST(AudioMixer, AStaleVoiceChangesNothing) {
    AudioMixer mixer(1000);
    const Voice first = mixer.Play(Stairs(2), {});
    Mix(mixer, 4);
    // Gives the place of the finished voice free; the next Play can then take it.
    mixer.Sweep();
    const Voice second = mixer.Play(Stairs(50), {});
    // With equal slots, something else in a Voice has to tell the two apart, or the calls on the
    // first would hit the second.
    ASSERT_EQ(first.slot, second.slot);  // the place is used again
    mixer.Stop(first);
    mixer.SetVolume(first, 0);
    EXPECT_TRUE(mixer.IsAlive(second));
    EXPECT_FALSE(mixer.IsAlive(first));
    EXPECT_EQ(mixer.Time(first), 0);
    EXPECT_EQ(Mix(mixer, 3), (Values{1, 2, 3}));
}

TEST(AudioMixer, PanGroupsAndVolumesDecideHowLoudEachSideIs) {
    // Pan lowers the far side and leaves the near one at full level: 0.5 to the right halves the
    // left. In decibels, -20 is a factor of 0.1, so 1000 becomes 100.
    struct {
        const char* what;
        float pan, volume, decibels;
        int left, right;
    } cases[] = {
        {"middle", 0, 1, 0, 1000, 1000},          {"left", -1, 1, 0, 1000, 0},
        {"half right", 0.5f, 1, 0, 500, 1000},    {"half as loud", 0, 0.5f, 0, 500, 500},
        {"group at -20 dB", 0, 1, -20, 100, 100}, {"group off", 0, 1, -80, 0, 0},
    };
    for (const auto& c : cases) {
        AudioMixer mixer(1000);
        mixer.AddVolume("EffectVolume", 0);
        mixer.AddGroup("UI", "EffectVolume");
        mixer.SetVolume("EffectVolume", c.decibels);
        const auto clip = AudioClip::FromSamples("flat", std::vector<int16_t>(20, 1000), 1000);
        const Voice voice = mixer.Play(clip, {.volume = c.volume, .pan = c.pan, .group = mixer.FindGroup("UI")});
        // The two sides are read from two successive frames, which is fine for a flat clip; its 20
        // samples make ten frames.
        EXPECT_EQ(Mix(mixer, 1)[0], c.left) << c.what;
        EXPECT_EQ(Mix(mixer, 1, 1)[0], c.right) << c.what;
        EXPECT_TRUE(mixer.IsAlive(voice));
    }
}

TEST(AudioMixer, StoppingAndPausingMakeNoClick) {
    AudioMixer mixer(1000);
    const auto clip = AudioClip::FromSamples("flat", std::vector<int16_t>(2000, 1000), 1000);
    const Voice voice = mixer.Play(clip, {});
    Mix(mixer, 10);
    mixer.SetPaused(voice, true);
    // The way down is spread over the block that follows: five frames give steps of 200, and the
    // four frames after Stop below give steps of 250.
    EXPECT_EQ(Mix(mixer, 5), (Values{1000, 800, 600, 400, 200}));
    EXPECT_EQ(Mix(mixer, 2), (Values{0, 0}));
    const float time = mixer.Time(voice);
    Mix(mixer, 50);
    // A paused voice keeps its time, whether frames are mixed or skipped.
    mixer.Skip(50);
    EXPECT_EQ(mixer.Time(voice), time);
    mixer.SetPaused(voice, false);
    // Lets the level climb back, so that the stop starts from 1000 again.
    Mix(mixer, 10);
    mixer.Stop(voice);
    // A stopped voice counts as dead at once, though its last block is still to be heard.
    EXPECT_FALSE(mixer.IsAlive(voice));
    EXPECT_EQ(Mix(mixer, 4), (Values{1000, 750, 500, 250}));
    EXPECT_EQ(Mix(mixer, 2), (Values{0, 0}));
}

TEST(AudioMixer, AFadeReachesItsEndInTimeAndMayEndTheVoice) {
    AudioMixer mixer(1000);
    const auto clip = AudioClip::FromSamples("flat", std::vector<int16_t>(2000, 1000), 1000);
    const Voice voice = mixer.Play(clip, {});
    mixer.Fade(voice, 0.25f, 0.1f);
    mixer.Skip(50);
    // Half of the 100 ms have passed, so half of the way from 1 to 0.25: 1 - 0.375.
    EXPECT_FLOAT_EQ(mixer.Volume(voice), 0.625f);
    mixer.Skip(60);
    EXPECT_FLOAT_EQ(mixer.Volume(voice), 0.25f);
    // With the last argument set, the voice ends when the fade does, here after 10 of the 20
    // frames.
    mixer.Fade(voice, 0, 0.01f, true);
    mixer.Skip(20);
    EXPECT_FALSE(mixer.IsAlive(voice));
}

TEST(AudioMixer, ARoomAnswersOnlyVoicesThatAskAndDiesAway) {
    const auto energy = [](float share) {
        AudioMixer mixer(44100);
        mixer.SetRoom(1, 0.3f);
        mixer.Play(AudioClip::FromSamples("click", {20000, 20000}), {.reverb = share});
        std::vector<float> out(44100);
        mixer.Mix(out.data(), 22050);
        double sum = 0;
        // Starts behind the first frame, which holds the click itself, so that just the answer of
        // the room is summed. The second half second, counted whole, may hold a ten-thousandth of
        // it at most.
        for (size_t i = 2; i < out.size(); ++i) sum += double(out[i]) * out[i];
        mixer.Mix(out.data(), 22050);
        double rest = 0;
        for (const float s : out) rest += double(s) * s;
        EXPECT_LE(rest, sum * 1e-4);
        return sum;
    };
    EXPECT_EQ(energy(0), 0);
    // Energy grows with the square of the share: twice the share gives four times the energy, and
    // 3.9 leaves room for rounding.
    EXPECT_GT(energy(1), energy(0.5f) * 3.9);
}

TEST(Audio, WithoutADevicePlayTimeFollowsTheFrames) {
    Audio audio;
    const Voice voice = audio.Mixer().Play(AudioClip::FromSamples("second", std::vector<int16_t>(2 * 44100)), {});
    for (int frame = 0; frame < 59; ++frame) audio.Frame(1 / 60.0f);
    EXPECT_NEAR(audio.Mixer().Time(voice), 59 / 60.0, 1e-4);
    EXPECT_TRUE(audio.Mixer().IsAlive(voice));
    // 59/60 s have passed; two sixtieths more make 61/60, beyond the clip's one second.
    audio.Frame(1 / 30.0f);
    EXPECT_FALSE(audio.Mixer().IsAlive(voice));
}

TEST(Limiter, KeepsEveryPeakBelowTheCeilingAndQuietSoundsAsTheyAre) {
    constexpr int Rate = 44100;
    Limiter limiter(Rate);
    std::vector<float> in, out;
    for (int i = 0; i < Rate; ++i) {  // quiet, then four times full scale with lower peaks between, then quiet: each from a zero
        // The level changes at multiples of 100 frames, where the sine is zero, so the input has
        // no jump that could be blamed on the limiter.
        const float level = i < 11000 || i >= 22000 ? 0.25f : i % 800 < 400 ? 4.0f : 2.5f;
        in.push_back(level * float(std::sin(2 * std::numbers::pi * i / 100)));
        in.push_back(in.back() / 2);
    }
    out = in;
    // Blocks of 500 frames, the last of 100: the limiter has to carry its state from one call to
    // the next.
    for (size_t at = 0; at < out.size(); at += 1000)
        limiter.Process(out.data() + at, uint32_t(std::min<size_t>(1000, out.size() - at) / 2));
    // The output comes 2 ms late: 88 frames, or 176 values for two channels.
    constexpr size_t Late = 2 * (Rate / 500);
    float highest = 0, steepest = 0;
    for (size_t i = 0; i + 2 < out.size(); ++i) {
        highest = std::max(highest, std::abs(out[i]));
        // Two values on is the same channel one frame later. A sine of height 1 with this wave
        // length changes by at most 0.063 a frame.
        steepest = std::max(steepest, std::abs(out[i + 2] - out[i]));
    }
    EXPECT_LE(highest, Limiter::Ceiling + 1e-4f);
    EXPECT_GT(highest, Limiter::Ceiling * 0.95f);
    EXPECT_LT(steepest, 0.12f);  // bent or cut, it would be a buzz
    for (size_t i = Late; i < size_t(Rate) / 4; ++i) ASSERT_FLOAT_EQ(out[i], in[i - Late]) << i;
    EXPECT_NEAR(out.back(), in[in.size() - 1 - Late], 0.01f);  // recovered
}
