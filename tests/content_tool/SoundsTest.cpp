/*
 * Tests the making of sound from the bottom up. First come the blocks, such as decaying tones,
 * filters and the loudness measure, which are compared with values from their formulas. Then the
 * reading of scores is checked with short lines, whole tunes and deliberate mistakes. Last,
 * finished sounds and a tune are made from the content tables and measured. The helpers treat
 * samples as left and right in turn, so frame i is found at 2 * i and 2 * i + 1.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/content/Command.h"
#include "tools/content/sound/Band.h"
#include "tools/content/sound/Layers.h"

using namespace content;

namespace {

// Loaded at the first call and then shared by the tests.
const SoundTables& Tables() {
    static const SoundTables tables = SoundTables::Load("content/sound");
    return tables;
}
Tune Named(const char* table, const char* name) { return Tune(*Tables().music, (*Tables().music)[table][name]); }

Stereo Sine(double hertz, float level, double seconds) {
    Stereo sound(Samples(seconds));
    for (size_t i = 0; i < sound.Frames(); ++i)
        sound.samples[2 * i] = sound.samples[2 * i + 1] = level * float(std::sin(2 * std::numbers::pi * hertz * double(i) / SampleRate));
    return sound;
}
// The start is given in frames, and the peak is taken over both channels.
float Peak(const Stereo& sound, size_t from = 0) {
    float peak = 0;
    for (size_t i = from * 2; i < sound.samples.size(); ++i) peak = std::max(peak, std::abs(sound.samples[i]));
    return peak;
}

}  // namespace

TEST(SoundBlocks, ADecayingToneFollowsItsFormula) {
    Wave wave(SampleRate);
    const Mode modes[] = {{440, 0.5, 1.2}, {3000, 0.25, 0.1}};
    AddModes(modes, wave);
    // The wave is one second long, so the last index needs a rate above 44000.
    for (const size_t i : {0u, 63u, 64u, 1000u, 20000u, 44000u}) {
        const double t = double(i) / SampleRate;
        double expected = 0;
        // A mode falls by 60 dB within t60: at t = t60 the power of ten is 10^-3, a thousandth.
        for (const Mode& m : modes) expected += m.level * std::sin(2 * std::numbers::pi * m.hertz * t) * std::pow(10, -3 * t / m.t60);
        EXPECT_NEAR(wave[i], expected, 1e-4) << i;
    }
}

TEST(SoundBlocks, FiltersPassWhatTheyShould) {
    // At its corner a filter with a Q of 0.7071 lets through 0.7071 of the level, which is -3.01
    // dB. The high pass falls by about 12 dB per octave, and 250 Hz is two octaves below 1000,
    // hence about -24.
    const struct {
        Biquad filter;
        double hertz, decibels;
    } cases[] = {
        {Biquad::Make(Biquad::Low, 1000, 0.7071), 1000, -3.01}, {Biquad::Make(Biquad::Low, 1000, 0.7071), 100, 0},
        {Biquad::Make(Biquad::High, 1000, 0.7071), 250, -24.1}, {Biquad::Make(Biquad::Band, 1000, 2), 1000, 0},
        {Biquad::Make(Biquad::Peak, 500, 1, 6), 500, 6},        {Biquad::Make(Biquad::Shelf, 3200, 0.6, 7), 15000, 7},
    };
    for (const auto& c : cases) {
        Stereo sound = Sine(c.hertz, 0.1f, 0.5);
        Filter({&c.filter, 1}, sound);
        // The first quarter of a second is left out, so that the filter has settled before its
        // level is read.
        EXPECT_NEAR(20 * std::log10(Peak(sound, SampleRate / 4) / 0.1f), c.decibels, 0.15) << c.hertz << " Hz";
    }
}

TEST(SoundBlocks, LoudnessIsThatOfTheStandardTone) {
    // A full sine of 997 Hz in one channel measures -3.01; in two, as here, 3 dB more.
    EXPECT_NEAR(Measure(Sine(997, 0.1f, 3)).whole, -20, 0.3);
    Stereo half = Sine(997, 0.1f, 3);
    // Three seconds of tone in eight would lower a plain average by about 4 dB, far more than the
    // 0.5 allowed below.
    half.Resize(Samples(8));  // silence doesn't count
    EXPECT_NEAR(Measure(half).whole, -20, 0.5);
}

TEST(Score, ALineKeepsWhatIsLeftOut) {
    // "bb" has no octave and keeps the 5 of "d5", which makes it 82. "&" holds it for two more
    // beats across the bar line, so 1 becomes 3. The mark "!" gives a loudness of 1.15, the comma
    // 0.8, and the apostrophe makes a note short. The closing "-" is a rest that keeps the length
    // of .5 and fills the bar of three beats.
    const auto notes = ReadLine("a4:1.5! d5:.5 bb:1 | &:2 c#:.5', -", 3, "test");
    const struct {
        double beat, beats;
        int pitch;
        double loudness;
        bool isShort;
    } expected[] = {{0, 1.5, 69, 1.15, false}, {1.5, 0.5, 74, 1, false}, {2, 3, 82, 1, false}, {5, 0.5, 73, 0.8, true}};
    // Has to stop the test here, as the loop looks up an expected note for each one read.
    ASSERT_EQ(notes.size(), std::size(expected));
    for (size_t i = 0; i < notes.size(); ++i) {
        EXPECT_EQ(notes[i].beat, expected[i].beat) << i;
        EXPECT_EQ(notes[i].beats, expected[i].beats) << i;
        EXPECT_EQ(notes[i].pitch, expected[i].pitch) << i;
        EXPECT_EQ(notes[i].loudness, expected[i].loudness) << i;
        EXPECT_EQ(notes[i].isShort, expected[i].isShort) << i;
    }
}

TEST(Score, EveryTuneHasItsNotesAndNoneIsWrong) {
    const struct {
        const char *table, *name;
        size_t notes;
        int bars;
    } cases[] = {
        {"tunes", "login", 641, 48},        {"tunes", "battle", 1255, 56},       {"variations", "area_15", 753, 64},  // one note is lost
        {"variations", "area_17", 610, 32}, {"variations", "area_801", 282, 24},                                      // backwards
        {"stingers", "rare_find", 34, 2},
    };
    for (const auto& c : cases) {
        const Score score = ReadScore(Named(c.table, c.name));
        // Drum notes and echoes are left out of the count.
        const size_t pitched = size_t(std::count_if(score.notes.begin(), score.notes.end(), [](const ScoreNote& note) {
            return Tables().Instrument(note.player)["model"].Text() != "kit" && !note.echo;
        }));
        EXPECT_EQ(pitched, c.notes) << c.name;
        EXPECT_EQ(score.bars, c.bars) << c.name;
    }
    for (const Checker* checker : Checker::All())
        if (std::string_view(checker->name) == "music") EXPECT_EQ(checker->run("content"), std::vector<std::string>());
}

TEST(Score, WrongNotesAreHeard) {
    // Puts the line into a tune of two bars of four beats, on the chords C and F, and returns the
    // faults as one text. A line that can't be read throws instead.
    const auto faults = [](const std::string& lead) {
        const auto music =
            Json::Parse(R"({"instruments":{"harp":{"model":"pluck","centre":60,"range":[36,91]}},"tunes":{"t":{"key":"C","beats":4,
            "sections":{"A":{"chords":"C | F","lead":")" +
                        lead + R"("}},"form":[["A","harp=lead",0.5]]}}})");
        std::string all;
        for (const std::string& fault : FindWrongNotes(Tune(*music, (*music)["tunes"]["t"]))) all += fault + "\n";
        return all;
    };
    // "e" and "a" take over the length of 2, so both bars are full.
    EXPECT_EQ(faults("c5:2 e | f:2 a"), "");
    EXPECT_EQ(faults("c5:2 f# | a:4"), "t, bar 1: harp 78 is a stranger to its chord\n");  // a step on to f would do
    // 117 is far above the harp's range, which ends at 91.
    EXPECT_EQ(faults("c5:2 e | f:2 a8"), "t, bar 2: harp 117 isn't on the instrument\n");
    EXPECT_THROW(faults("c5:2 e | f:2"), std::runtime_error);  // the bar isn't full
    EXPECT_THROW(faults("c5:2 h | f:4"), std::runtime_error);
}

TEST(Sounds, AreAsLoudAsTheirGroupAndLoopWithoutAStep) {
    for (const char* name : {"ui_click", "ui_pet", "sfx_foldwing", "battle_hit_sword"}) {
        const Stereo sound = MakeSound(Tables(), name);
        const double group = name[0] == 's' ? -27 : -25;
        const float peak = Peak(sound);
        // A sound that stays below the limit for peaks has to meet the loudness of its group. One
        // that reaches the limit can't be raised further and may be quieter.
        if (peak < Gain(-2.01)) EXPECT_NEAR(Measure(sound, 0.1).top, group, 0.1) << name;
        else EXPECT_LE(Measure(sound, 0.1).top, group) << name;
        EXPECT_LE(peak, Gain(-1.99)) << name;
        // A sound that doesn't end near zero would click when it stops.
        EXPECT_LT(std::abs(sound.samples.back()), 0.001f) << name;
        // The same name gives the same samples again; the take in the call below is what changes
        // them.
        EXPECT_EQ(MakeSound(Tables(), name).samples, sound.samples) << name;
    }
    EXPECT_NE(MakeSound(Tables(), "sfx_foldwing", 1).samples, MakeSound(Tables(), "sfx_foldwing").samples);  // another take

    const Stereo fire = MakeSound(Tables(), "amb_object_mill");
    EXPECT_EQ(fire.Frames(), 12u * SampleRate);
    float steepest = 0;
    // Goes in steps of two to compare neighbours in the left channel.
    for (size_t i = 2; i < fire.samples.size(); i += 2) steepest = std::max(steepest, std::abs(fire.samples[i] - fire.samples[i - 2]));
    // The jump from the last frame back to the first has to be smaller than the steepest step
    // inside the sound, or the loop would be heard.
    EXPECT_LT(std::abs(fire.samples[0] - fire.samples[fire.samples.size() - 2]), steepest);
}

TEST(Sounds, ATunePlaysItsKeyNoteAtItsLoudness) {
    const Stereo unlock = PlayTune(Tables(), Named("stingers", "unlock"), TuneEnd::Fades);  // a d a in D
    EXPECT_NEAR(Measure(unlock).whole, -21, 0.3);
    EXPECT_LT(Peak(unlock), 0.88f);
    // How much of a tone there is from the last note on.
    const auto level = [&](double hertz) {
        double re = 0, im = 0;
        // Multiplying by a cosine and a sine and adding up leaves mostly what sounds at this
        // pitch. Taking both together makes the result independent of the phase.
        for (size_t i = Samples(0.6); i < unlock.Frames(); ++i) {
            re += unlock.samples[2 * i] * std::cos(2 * std::numbers::pi * hertz * double(i) / SampleRate);
            im += unlock.samples[2 * i] * std::sin(2 * std::numbers::pi * hertz * double(i) / SampleRate);
        }
        return std::hypot(re, im);
    };
    // 880 Hz is the a; 831 and 932 are the half steps below and above it. A tune that is off by a
    // half step would fail one of these.
    EXPECT_GT(level(880), 20 * level(831));  // a, and not g sharp
    EXPECT_GT(level(880), 20 * level(932));
}
