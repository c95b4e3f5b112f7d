/*
 * Writes a sound to disk, loads it again as a clip, and plays another clip from a place in a
 * world. The loading tests work in a folder that goes away with them. A clip can be used while it
 * is still being read, so samples are compared after WaitFor has seen the last frame arrive. The
 * source test needs no disk: it moves the object and the listener, steps the world and reads what
 * the mixer then gives to each side.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/World.h"
#include "tools/content/sound/SoundFile.h"

using namespace engine;

namespace {

// Polls at most 2000 times with 5 ms between, so about ten seconds. The assertion leaves just this
// helper: after a failure the caller still goes on.
void WaitFor(const AudioClip& clip) {
    for (int i = 0; i < 2000 && clip.Ready() < clip.Frames(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    ASSERT_EQ(clip.Ready(), clip.Frames());
}

struct Folder {
    // The process id keeps test programs that run side by side out of each other's folder.
    std::filesystem::path path = std::filesystem::temp_directory_path() / ("clips-" + std::to_string(getpid()));
    Folder() { std::filesystem::create_directories(path); }
    ~Folder() { std::filesystem::remove_all(path); }
};

}  // namespace

TEST(AudioClip, AWrittenSoundComesBackWithItsLengthAndALoopWithoutASeam) {
    const Folder folder;
    constexpr size_t Frames = 100'000;  // 1000 whole waves
    content::Stereo sound(Frames);
    for (size_t i = 0; i < Frames; ++i) {
        sound.samples[2 * i] = 0.5f * float(std::sin(2 * std::numbers::pi * double(i) / 100));
        sound.samples[2 * i + 1] = 0.25f * float(std::cos(2 * std::numbers::pi * double(i) / 100));
    }
    const String path = (folder.path / "amb_test.ogg").string();
    content::WriteSound(sound, true, path);

    String error;
    const auto clip = AudioClip::Load(path, &error);
    ASSERT_TRUE(clip) << error;
    EXPECT_EQ(clip->Name(), "amb_test");
    EXPECT_EQ(clip->Frames(), Frames);
    EXPECT_EQ(clip->LoopStart(), 0u);
    EXPECT_EQ(clip->LoopEnd(), Frames);
    EXPECT_GT(clip->Ready(), 0u);  // plays at once
    WaitFor(*clip);
    double worst = 0;
    for (size_t i = 0; i < Frames * 2; ++i)
        worst = std::max(worst, std::abs(double(clip->Samples()[i]) / 32768 - double(sound.samples[i])));
    // Encoding may change samples a little, hence a bound and not equality.
    EXPECT_LT(worst, 0.03);  // also at both ends, where a loop is joined
}

TEST(AudioClip, WhatIsNoSoundSaysSo) {
    const Folder folder;
    const String path = (folder.path / "fake.ogg").string();
    std::ofstream(path) << "OggS and nothing more";
    String error;
    EXPECT_FALSE(AudioClip::Load(path, &error));
    EXPECT_NE(error.find("fake.ogg"), String::npos);
    EXPECT_FALSE(AudioClip::Load("nowhere.ogg", &error));
    EXPECT_NE(error.find("nowhere.ogg"), String::npos);
}

TEST(AudioSource, ASoundWithAPlaceIsHeardFromThereWhileItMoves) {
    Audio audio;
    World world;
    GameObject& ears = world.Create("ears");
    ears.Add<AudioListener>();
    GameObject& object = world.Create("drum");
    AudioSource& source = object.Add<AudioSource>();
    source.SetSpatialBlend(1);
    source.SetClip(AudioClip::FromSamples("drum", std::vector<int16_t>(88200, 10000)));
    const auto hear = [&] {
        world.Step(0.01f);
        std::vector<float> out(200);
        // Levels glide to a new place during a mix, so the first block is thrown away and the
        // first frame of the second is measured.
        audio.Mixer().Mix(out.data(), 100);  // moves there
        audio.Mixer().Mix(out.data(), 100);
        return std::pair(std::lround(out[0] * 32768), std::lround(out[1] * 32768));
    };
    object.SetPosition({2, 0, 0});  // twice as far as it is loud, to the right
    source.Play();
    EXPECT_EQ(hear(), std::pair(0l, 5000l));
    // Four units away leaves a quarter of 10000, the same on both sides since it lies straight
    // ahead or behind.
    object.SetPosition({0, 0, -4});
    EXPECT_EQ(hear(), std::pair(2500l, 2500l));
    ears.SetLocalAngles({0, 90, 0});  // now to its right
    EXPECT_EQ(hear(), std::pair(0l, 2500l));
    object.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}
