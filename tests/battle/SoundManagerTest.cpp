/*
 * Plays made-up clips through the sound and music managers and checks how many sound, how loud
 * they are and when they end. SoundTest replaces the loader's lookup, so no sound files are
 * needed, and moves time on by whole frames with Wait. MusicTest adds a music table of its own and
 * changes contexts as screens would. The lookup and the tables are static, so the fixture takes
 * them back when a test ends. The rules that choose music for battles and reports are checked as
 * plain functions, without the fixture.
 */
#include <cmath>

#include "core/AppPath.h"
#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/timeline/Timeline.h"
#include "screens/adventure/field/AdventureEntitySound.h"
#include "sound/BackgroundSoundManager.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "tests/ui/GameFixture.h"
#include "ui/ViewLoader.h"

using namespace game;

namespace {

/// A second of silence for every name; an hour for those that begin with "bgm".
class SoundTest : public GameFixture {
protected:
    SoundTest() {
        // A name that begins with "missing" gives null and so plays the part of a sound that can't
        // be found.
        SoundLoader::findSound = [](const String& path, const String&) -> Ptr<AudioClip> {
            return path.starts_with("missing") ? nullptr : Clip(path, 1);
        };
    }
    // These hooks outlive the fixture, so without the reset the next test would still find this
    // one's sounds and tables.
    ~SoundTest() override {
        SoundLoader::findSound = nullptr;
        BackgroundSoundTables::music = nullptr;
        BackgroundSoundTables::ambience = nullptr;
    }
    static Ptr<AudioClip> Clip(const String& name, int seconds) {
        // Two channels at a rate of 100 make 200 values for each second. The vector starts out
        // filled with zeros, which is silence.
        return AudioClip::FromSamples(name, std::vector<int16_t>(size_t(seconds) * 200), 100);
    }
    static void Wait(Application& app, float seconds) {
        // Small frames let fades and endings happen step by step: 0.2 s is four of them. Stopping
        // at 0.001 instead of 0 keeps a rounding remainder from adding one frame more.
        for (; seconds > 0.001f; seconds -= 0.05f) app.Frame(0.05f);
    }

    // Valid only as long as this instance lives; a test that destroys the manager has to ask for
    // the next one.
    SoundManager& sounds = SoundManager::Instance();
};

}  // namespace

TEST_F(SoundTest, WhatSoundsOnAFieldIsSilentOnceTheFieldHasGone) {
    auto& lamp = app.GetWorld().Create("Lamp").Add<AdventureEntitySound>();
    lamp.clipName = "amb_lamp";
    lamp.loop = true;
    // What sounds sits on an object, and it is this object that is destroyed below, with no call
    // to stop the sound.
    GameObject& heard = lamp.Launch().Object();
    Wait(app, 0.2f);
    EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("amb_lamp")), 1);
    heard.Destroy();  // as its scene does, without asking
    // Gives the manager some frames to notice that the object has gone.
    Wait(app, 0.5f);
    EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("amb_lamp")), 0);
}

TEST_F(SoundTest, FourOfAClipSoundAtOnceAndMoreOnlyByForce) {
    // No frame passes between these calls, so all four sound together.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(sounds.Play2D("sfx_hit")) << i;
    EXPECT_FALSE(sounds.Play2D("sfx_hit"));
    // The last argument forces the sound past the limit of four.
    EXPECT_TRUE(sounds.Play2D("sfx_hit", false, 1, true));
    EXPECT_TRUE(sounds.Play2D("sfx_other"));
    EXPECT_TRUE(sounds.Play3D("sfx_hit", {}));  // pools count apart
    EXPECT_FALSE(sounds.Play2D("missing"));
    // Four plus the forced one. The 3D sound of the same clip isn't among them.
    EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("sfx_hit")), 5);
    // Longer than the one-second clip, so all have ended and the count starts again from nothing.
    Wait(app, 1.2f);
    EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("sfx_hit")), 0);
    EXPECT_TRUE(sounds.Play2D("sfx_hit"));
}

TEST_F(SoundTest, WhatHasEndedMakesRoomInAPauseToo) {
    // With the world's time standing still, only real time can tell that a click is over. If
    // endings followed world time, the fifth click would be refused for as long as the pause
    // lasts.
    app.GetWorld().SetTimeScale(0);
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(sounds.Play2D("ui_click")) << i;
    Wait(app, 1.2f);
    EXPECT_TRUE(sounds.Play2D("ui_click"));
}

TEST_F(SoundTest, WhatStrikesManyAtOnceIsHeardOnce) {
    // Everything up to the Wait falls within one frame. The same clip is refused a second time
    // even at another place, and a fourth different battle clip is refused as well.
    EXPECT_TRUE(sounds.Play3D("battle_hit", {}));
    EXPECT_FALSE(sounds.Play3D("battle_hit", {1, 0, 0}));
    EXPECT_TRUE(sounds.Play3D("battle_cut", {}));
    EXPECT_TRUE(sounds.Play3D("battle_swing", {}));
    EXPECT_FALSE(sounds.Play3D("battle_fourth", {}));
    EXPECT_TRUE(sounds.Play3D("sfx_fire", {}));  // another kind
    // One frame later the clip may be heard again, although the first is still sounding.
    Wait(app, 0.05f);
    EXPECT_TRUE(sounds.Play3D("battle_hit", {}));
}

TEST_F(SoundTest, InTheThickOfAFightTheOldestSwingsGiveWay) {
    const auto first = sounds.Play2D("battle_swing_1");
    const auto voice = sounds.Play2D("voice_0");
    // Sets the swing and the voice apart in age from what follows.
    Wait(app, 0.1f);
    // Each name is different, so the limit of four for one clip plays no part. With the swing and
    // the voice, 24 sounds are now running.
    for (int i = 0; i < 22; ++i) sounds.Play2D("sfx_" + std::to_string(i));
    EXPECT_TRUE(first->IsPlaying());
    // The twenty-fifth finds room only because the swing is stopped. The voice is as old as the
    // swing and has to stay.
    EXPECT_TRUE(sounds.Play2D("sfx_last"));
    EXPECT_FALSE(first->IsPlaying());
    EXPECT_TRUE(voice->IsPlaying());
}

TEST_F(SoundTest, MusicStepsBackBehindATuneAndReturns) {
    // A constant 16384 is half of 32768, so at full volume the mixer gives a steady 0.5 and each
    // change in level can be read directly.
    sounds.Play2D(AudioClip::FromSamples("bgm_loud", std::vector<int16_t>(88200, 16384)), true, 1, true, false, {},
                  SoundManager::ManageType::Manual);
    // Mixes twice and reads the last value of the second round, because a change of volume is
    // still gliding during the first. A hundred frames of two channels make 200 values.
    const auto level = [&] {
        std::vector<float> out(200);
        app.Sound().Mixer().Mix(out.data(), 100);  // gets there
        app.Sound().Mixer().Mix(out.data(), 100);
        return out[199];
    };
    EXPECT_FLOAT_EQ(level(), 0.5f);
    const auto tune = sounds.Play2D("ui_tune_unlock");
    Wait(app, 0.1f);
    // Twenty decibels less is a tenth, so 0.5 becomes 0.05.
    EXPECT_NEAR(level(), 0.5f * std::pow(10.0f, -20 / 20.0f), 1e-3f);
    tune->Stop();
    // The music needs a moment to rise again after the tune has stopped.
    Wait(app, 0.7f);
    EXPECT_FLOAT_EQ(level(), 0.5f);
}

TEST_F(SoundTest, ASceneHasItsTuneUntilItIsOver) {
    // The music loops and the door doesn't. With clips of one second, only the music can still be
    // heard after three.
    const Ptr<const Json> scene = Json::Parse(R"({"name": "Scene", "components": [{"type": "Timeline", "length": 9},
        {"type": "PlaySoundEvent", "clip": "bgm_field", "loop": true, "volume": 0.5}, {"type": "PlaySoundEvent", "clip": "sfx_door"}]})");
    // Both ways of ending must silence the loop: stopping the timeline, and destroying the object
    // that carries it.
    for (const bool isStopped : {true, false}) {  // or goes with its stage
        GameObject& object = *Template::Read(scene, "scene")->InstantiateScene(app.GetWorld()).front();
        object.Get<Timeline>()->Play();
        Wait(app, 3);
        EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("bgm_field")), 1);
        EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("sfx_door")), 0);
        isStopped ? object.Get<Timeline>()->Stop() : object.Destroy();
        // The music needn't stop at once, but it must be gone within this second.
        Wait(app, 1);
        EXPECT_EQ(sounds.Get2DPlayingCount(sounds.GetClip("bgm_field")), 0) << isStopped;
    }
}

TEST_F(SoundTest, AHandleGoesStaleWhenItsSourcePlaysSomethingElse) {
    const auto first = sounds.Play2D("ui_a");
    // Two settings are changed on purpose, so that leftovers would show on the next sound that
    // uses the source.
    first->SetPanStereo(-1);
    first->SetReverbZoneMix(0.2f);
    Wait(app, 1.1f);
    EXPECT_FALSE(first->IsPlaying());
    EXPECT_EQ(first->ReverbZoneMix(), 1);
    const auto second = sounds.Play2D("ui_b", false, 0.5f);
    // What follows only means something if both share a source, so the test ends here when they
    // don't.
    ASSERT_EQ(first->Audio(), second->Audio());
    // The number goes up with each use of the source, and by it a handle can tell that the source
    // has moved on to another sound.
    EXPECT_EQ(second->Id(), first->Id() + 1);
    EXPECT_FALSE(first->IsValid());
    // Calls through the old handle must not reach the source: the new sound plays on at its own
    // volume.
    first->Stop();
    first->SetVolume(0);
    EXPECT_TRUE(second->IsPlaying());
    EXPECT_EQ(second->Volume(), 0.5f);
    EXPECT_EQ(first->Volume(), 0);
    EXPECT_EQ(second->PanStereo(), 0);  // nothing is left of what the first changed
    EXPECT_EQ(second->ReverbZoneMix(), 1);
}

TEST_F(SoundTest, APausedSoundKeepsItsSource) {
    const auto paused = sounds.Play2D("ui_a");
    Wait(app, 0.4f);
    paused->Pause();
    // Longer than the 0.6 s that remain, so a sound that secretly ran on would be over by now.
    Wait(app, 1);
    // A paused source makes no sound but is still taken, and must not be lent to another clip.
    EXPECT_NE(sounds.Play2D("ui_b")->Audio(), paused->Audio());
    paused->Resume();
    EXPECT_TRUE(paused->IsPlaying());
    // The position is where the pause found it, which leaves 0.6 of the one-second clip.
    EXPECT_NEAR(paused->Time(), 0.4, 0.01);
    EXPECT_NEAR(paused->RemainLength(), 0.6, 0.01);
}

TEST_F(SoundTest, ALoopIsStoppedAtOnceOrAfterItsPass) {
    const auto a = sounds.Play2D("ui_loop", true), b = sounds.Play2D("ui_other", true);
    Wait(app, 1.5f);
    // After 1.5 s the one-second loop is halfway through its second pass.
    EXPECT_NEAR(a->Time(), 0.5, 0.01);
    // Lets the present pass run to its end, while StopSound on the next line cuts the other off at
    // once.
    sounds.StopLoop(a->Clip());
    sounds.StopSound(b->Clip());
    EXPECT_TRUE(a->IsPlaying());
    EXPECT_FALSE(b->IsPlaying());
    // Half a second of the pass is left, so 0.6 s takes it past the end.
    Wait(app, 0.6f);
    EXPECT_FALSE(a->IsPlaying());
}

TEST_F(SoundTest, TheNameOfASoundDecidesItsGroup) {
    // Capitals don't matter, and "amb_object" has a group apart from the rest of "amb". A voice is
    // known by the end of its name as well as by the beginning, which is why "hero_3_Voice" and
    // "hero_3" part ways. A name that fits nothing goes to "Etc".
    const struct {
        const char *name, *group;
    } cases[] = {{"amb_object_fire", "Ambience3D"},
                 {"AMB_fire", "Ambience2D"},
                 {"bgm_camp", "Music"},
                 {"UI_click", "UI"},
                 {"voice_1", "Voice"},
                 {"hero_3_Voice", "Voice"},
                 {"hero_3", "Etc"},
                 {"enemy_voice", "Voice"},
                 {"battle_hit", "Battle"},
                 {"sfx_x", "Sfx"}};
    for (const auto& c : cases) EXPECT_EQ(sounds.GetMixerGroup(c.name), app.Sound().Mixer().FindGroup(c.group)) << c.name;
}

TEST_F(SoundTest, VolumesAreKeptForTheNextManager) {
    AudioMixer& mixer = app.Sound().Mixer();
    // The user's scale runs to 100, which is 0 dB, and 50 is -40 dB, so the steps are even in
    // decibels and not in loudness.
    sounds.SetUserVolume("MusicVolume", 50);
    EXPECT_FLOAT_EQ(mixer.Volume("MusicVolume"), -40);  // half the way, without a curve
    // From here on the fixture's reference points to the old manager and must not be used. The
    // frame that follows lets the destruction take effect.
    SoundManager::DestroyInstance();
    app.Frame(0.05f);
    SoundManager& next = SoundManager::Instance();
    // The new manager has to find the value by itself, and it must have reached the mixer without
    // another call.
    EXPECT_EQ(next.GetUserVolume("MusicVolume"), 50);
    EXPECT_FLOAT_EQ(mixer.Volume("MusicVolume"), -40);
    next.SetUserVolume("MusicVolume", 100);
    EXPECT_FLOAT_EQ(mixer.Volume("MusicVolume"), 0);  // the loudest is what it always was
}

TEST_F(SoundTest, IdleSourcesAndClipsAreLetGo) {
    const auto playing = sounds.Play2D("ui_a"), ended = sounds.Play2D("ui_b");
    ended->Stop();
    Wait(app, 0.5f);
    // Watches the source without keeping it alive, so it turns false once the source is destroyed.
    const Ref<AudioSource> idle = ended->Audio();
    sounds.UnloadUnusedSounds();
    // The source goes with the next frame, not within the call.
    app.Frame(0.05f);
    EXPECT_FALSE(idle);
    EXPECT_TRUE(playing->IsPlaying());
    ended->Resume();  // tolerates that its source is gone
    EXPECT_EQ(ended->Length(), 0);
}

// ---- music ----

namespace {

// Carries nothing; the battle view only needs some parameter to be opened with.
struct BattleParam : ViewParam {};

/// The clip of a category is named by its number.
struct TestMusic : IMusicTable {
    Dict<int32_t, Ptr<AudioClip>> clips;
    // Read when a clip is first made, so a test that wants shorter tracks has to set it before the
    // first change of music.
    int seconds = 60;
    float volume = 0.8f;
    Ptr<AudioClip> GetSound(CategoryType type, int32_t, const Ptr<AudioClip>&) override {
        // The category that has no track of its own, as opposed to ShopView, which is marked as
        // silent on purpose.
        if (type == SoundCategory::Awakening) return nullptr;
        // Each clip is made once and kept, so asking twice for a category gives the same clip and
        // the manager can see that the tune hasn't changed.
        if (!clips.Contains(int32_t(type)))
            clips.Add(int32_t(type),
                      AudioClip::FromSamples("bgm_" + std::to_string(int(type)), std::vector<int16_t>(size_t(seconds) * 200), 100));
        return *clips.Find(int32_t(type));
    }
    float GetVolume(CategoryType, int32_t, const Ptr<AudioClip>&) override { return volume; }
    bool IsLoopSound(CategoryType, int32_t) override { return true; }
    bool IsNonMusic(CategoryType type, int32_t) override { return type == SoundCategory::ShopView; }
};

class MusicTest : public SoundTest {
protected:
    // Members are ready before this body runs, so the table exists already. The base class takes
    // it out again at the end.
    MusicTest() { BackgroundSoundTables::music = table; }

    // The fade speed is volume per second: at 0.2, a track of volume 0.8 needs four seconds. Zero
    // means at once.
    void Change(SoundCategory type, float fadeSpeed = 0.2f, bool retainOnce = false) {
        BackgroundSoundManager::SoundContext context;
        context.type = type;
        context.fadeSpeed = fadeSpeed;
        context.retainOnce = retainOnce;
        context.isNonMusic = table->IsNonMusic(type, -1);
        music.ChangeSoundContext(context);
    }
    // Null as long as no context has been set.
    Ptr<SoundHandle> Playing() const { return music.CurContext() ? music.CurContext()->music : nullptr; }

    std::shared_ptr<TestMusic> table = std::make_shared<TestMusic>();
    BackgroundSoundManager& music = BackgroundSoundManager::Instance();
};

}  // namespace

TEST_F(MusicTest, TheOldMusicIsGoneBeforeOneHearsTheNewAndFreesItsSource) {
    Change(SoundCategory::CampView, 0);
    Wait(app, 0.1f);
    const auto camp = Playing();
    EXPECT_FLOAT_EQ(camp->Volume(), 0.8f);
    Change(SoundCategory::HeroView, 0.2f);
    // At 0.2 per second the new track has reached 0.08 after 0.4 s. The old one is already silent,
    // though at the same speed it would have needed four seconds.
    Wait(app, 0.4f);
    EXPECT_FALSE(camp->IsPlaying());
    EXPECT_NEAR(Playing()->Volume(), 0.08f, 0.011f);
    // Two seconds in all, so half of the full 0.8.
    Wait(app, 1.6f);
    EXPECT_NEAR(Playing()->Volume(), 0.4f, 0.011f);
    Wait(app, 2.2f);
    // Once the change is complete, the source of the old track is free, and the next sound gets
    // it.
    EXPECT_EQ(sounds.Play2D("ui_a")->Audio(), camp->Audio());
    const auto hero = Playing();
    Change(SoundCategory::HeroView, 0);  // from another screen with the same music
    // The same handle means that the track went on playing instead of starting over.
    EXPECT_EQ(Playing(), hero);
}

TEST_F(MusicTest, RetainedMusicPlaysToItsEndUnlessAThirdComes) {
    table->seconds = 2;
    // The last argument lets this track play out once, even when another is asked for.
    Change(SoundCategory::LoginView, 0, true);
    Wait(app, 0.5f);
    Change(SoundCategory::CampView);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::LoginView);
    // 1.7 s of the two-second track are over, so it still holds its place.
    Wait(app, 1.2f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::LoginView);
    // At 1.9 s the waiting music already takes over, a little before the end of the track.
    Wait(app, 0.2f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::CampView);

    Change(SoundCategory::LoginView, 0, true);
    Change(SoundCategory::CampView);
    // One request may wait, but a further one for something else ends the waiting and is played at
    // once.
    Change(SoundCategory::HeroView);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::HeroView);

    Change(SoundCategory::LoginView, 0, true);
    Change(SoundCategory::CampView);
    Change(SoundCategory::LoginView, 0, true);  // signed out again
    // Longer than the whole track. If the earlier request were still waiting, the camp's music
    // would be playing by now.
    Wait(app, 2.5f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::LoginView);
}

TEST_F(MusicTest, WhileItIsPausedAnotherContextWaits) {
    Change(SoundCategory::CampView, 0);
    Wait(app, 0.2f);
    music.PauseSound();
    // Paused twice and resumed once: these pauses aren't counted, so one resume is enough.
    music.PauseSound();
    Change(SoundCategory::HeroView, 0);
    // The request is remembered while the music is paused, and is carried out in the first frame
    // after it resumes.
    Wait(app, 1);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::CampView);
    music.ResumeSound();
    app.Frame(0.05f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::HeroView);

    // Two films, the second left halfway: its music comes back by itself.
    GameObject &first = app.GetWorld().Create("film"), &second = app.GetWorld().Create("film");
    music.PauseSoundFor(first);
    music.PauseSoundFor(second);
    Change(SoundCategory::ShopView, 0);
    // The second film still holds its own pause, so the shop's context has to go on waiting.
    music.ResumeSoundFor(first);
    Wait(app, 0.1f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::HeroView);
    // Never resumed by hand: when the object goes, its pause goes with it.
    second.Destroy();
    Wait(app, 0.1f);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::ShopView);
    Change(SoundCategory::HeroView, 0);

    music.PauseSound();
    music.ForceFadeOutAll(0);  // nobody is left to resume: the next music must play all the same
    Change(SoundCategory::CampView, 0);
    Wait(app, 0.1f);
    EXPECT_FLOAT_EQ(Playing()->Volume(), 0.8f);
}

TEST_F(MusicTest, LoweredMusicStaysLowUntilItIsRaisedAndNeverAboveItsOwnVolume) {
    Change(SoundCategory::CampView, 0);
    Wait(app, 0.1f);
    music.AdjustVolume(-0.2f);
    // Shows that the lowered volume isn't pulled back up by the frames that follow.
    Wait(app, 1);
    EXPECT_FLOAT_EQ(Playing()->Volume(), 0.6f);
    // Raised once more than it was lowered: 0.6 and twice 0.2 would make 1.0, but the track's own
    // 0.8 is the limit.
    music.AdjustVolume(0.2f);
    music.AdjustVolume(0.2f);
    EXPECT_FLOAT_EQ(Playing()->Volume(), 0.8f);

    music.AdjustVolume(-0.2f);
    music.PauseSound();  // a scene begins before the reward's sound has ended
    // A change made during the pause has to count, or the music would come back at 0.6.
    music.AdjustVolume(0.2f);
    music.ResumeSound();
    EXPECT_FLOAT_EQ(Playing()->Volume(), 0.8f);
}

TEST_F(MusicTest, ATrackThatEndsIsFollowedAndACategoryWithoutOneKeepsWhatPlays) {
    table->seconds = 1;
    Change(SoundCategory::CampView, 0);
    const auto first = Playing();
    // The one-second track has ended and another has taken its place, so the handle is a new one.
    Wait(app, 1.3f);
    EXPECT_NE(Playing(), first);
    EXPECT_TRUE(Playing()->IsPlaying());
    EXPECT_FLOAT_EQ(Playing()->Volume(), 0.8f);  // at once, as it is the same tune

    const auto camp = Playing();
    // The table gives null here, and the music of the camp plays on.
    Change(SoundCategory::Awakening, 0);
    Wait(app, 0.2f);
    EXPECT_TRUE(camp->IsPlaying());
    Change(SoundCategory::ShopView, 0.2f);  // has no music on purpose
    // The fade from 0.8 at 0.2 per second takes four seconds.
    Wait(app, 5);
    EXPECT_FALSE(camp->IsPlaying());
}

TEST_F(MusicTest, WhereNoAmbienceIsWantedThatOfThePlaceBeforeEndsToo) {
    struct Crowd : IAmbienceTable {
        // Gives the crowd for every category, the road too, so only the context's own wish can
        // silence it.
        Ptr<AudioClip> GetSound(CategoryType, int32_t, const Ptr<AudioClip>&) override { return clip; }
        float GetVolume(CategoryType, int32_t, const Ptr<AudioClip>&) override { return 1; }
        bool IsLoopSound(CategoryType, int32_t) override { return true; }
        List<GameObject*> Get3DAmbience(CategoryType) override { return Empty; }
        Ptr<AudioClip> clip = Clip("amb_crowd", 60);
    };
    const auto crowd = std::make_shared<Crowd>();
    BackgroundSoundTables::ambience = crowd;
    Change(SoundCategory::InnView, 0);
    Wait(app, 0.1f);
    EXPECT_EQ(sounds.Get2DPlayingCount(crowd->clip), 1);
    BackgroundSoundManager::SoundContext road;
    road.type = SoundCategory::Adventure_1;
    // Without this the table's clip would go on, as it is offered for the road as well.
    road.isForceStopAmbience = true;
    music.ChangeSoundContext(road);
    // Time enough for the ambience to fade away.
    Wait(app, 6);
    EXPECT_EQ(sounds.Get2DPlayingCount(crowd->clip), 0);
}

TEST_F(MusicTest, TheLastOfThePlayersHeroesStandsWithMusicOfItsOwn) {
    Change(SoundCategory::AdventureBattle_1, 0);
    // The battle view is opened before any death is reported, as it would be in a fight.
    ViewLoader::Instance().PushStackForce(ViewType::BattleView, std::make_shared<BattleParam>());
    // The three calls differ little: 1 and 2 change nothing, 2 and 1 bring the new music, and the
    // same 2 and 1 with 1003 in front don't.
    music.OnActorDied(0, 1, 2);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::AdventureBattle_1);
    music.OnActorDied(1003, 2, 1);  // not against the world boss
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::AdventureBattle_1);
    music.OnActorDied(0, 2, 1);
    EXPECT_EQ(music.CurCategoryType(), SoundCategory::SurviveAlone);
}

TEST(SoundRules, BattlesAndReportsHaveTheirMusic) {
    // For adventures the area decides: 21 has its own music, 601 falls under 6, and area 0 has
    // none. A custom layout can pick a variation of its area's music, as for area 10. For the
    // missions with contents type 4 the mission type decides.
    const struct {
        BattleSoundFacts battle;
        SoundCategory type;
    } battles[] = {
        {{.contentsType = 4, .missionType = MissionType::Advent_Din}, SoundCategory::AdventMission},
        {{.contentsType = 4, .missionType = MissionType::Event009}, SoundCategory::Advent_Event009},
        {{.contentsType = 4, .missionType = MissionType::Solo}, SoundCategory::NormalMission},
        {{.contentsType = 0, .modeType = 2, .areaId = 21}, SoundCategory::AdventureBattle_21},
        {{.contentsType = 0, .modeType = 0, .areaId = 10, .customLayoutId = 110080}, SoundCategory::AdventureBattle_10_Variation1},
        {{.contentsType = 0, .modeType = 0, .areaId = 601}, SoundCategory::AdventureSubBattle_6},
        {{.contentsType = 0, .modeType = 0, .areaId = 0}, SoundCategory::None},
        {{.contentsType = 2, .modeType = 101}, SoundCategory::Pvp},
        {{.contentsType = 7, .modeType = 1002}, SoundCategory::Raid},
    };
    for (const auto& c : battles) EXPECT_EQ(SoundOfBattle(c.battle), c.type) << int(c.type);

    // The report keeps only a pointer to this, so it has to live as long as the cases do. Its
    // presence alone turns the result of 4 and 9 from no music into the second winning tune.
    const MissionSetType event = MissionSetType::Event;
    const struct {
        ReportSoundFacts report;
        SoundCategory type;
        float fadeSpeed;
    } reports[] = {
        {{true, 13, 15}, SoundCategory::ReportViewSurvivalPvp, 0.2f}, {{true, 4, 9}, SoundCategory::None, 0},
        {{true, 4, 9, &event}, SoundCategory::BattleWinType2, 0},     {{true, 0, 0}, SoundCategory::BattleWinType3, 0},
        {{false, 2, 2}, SoundCategory::BattleLoseOfFlagPvp, 0},       {{false, 8, 10}, SoundCategory::BattleLoseDominion, 0},
    };
    for (const auto& c : reports) {
        // Goes in with the usual speed, and the rule may change it: the first case leaves 0.2 as
        // it is, the others set 0.
        float fadeSpeed = 0.2f;
        EXPECT_EQ(SoundOfReport(c.report, fadeSpeed), c.type) << int(c.type);
        EXPECT_EQ(fadeSpeed, c.fadeSpeed);
    }
}

TEST_F(SoundTest, AnAmbienceIsHeardFromWhereItsPointsLie) {
    // A point to one side is heard on that side only. The one straight ahead is at a quarter of
    // its loudness for the distance, shared equally between both ears: 0.25 / 2 = 0.125.
    const struct {
        Vec3 point;
        float left, right;
    } cases[] = {{{0.5f, 0, 0}, 0, 1}, {{-0.5f, 0, 0}, 1, 0}, {{0, 0, 4}, 0.125f, 0.125f /* four times as far as it is loud */}};
    for (const auto& c : cases) {
        GameObject& mill = app.GetWorld().Create("mill");
        GameObject& point = app.GetWorld().Create("point", &mill);
        point.Add<Ambience3DPoint>();
        point.SetPosition(c.point);
        mill.Add<AudioSource>();
        Ambience3D& ambience = mill.Add<Ambience3D>();
        // Comes after the point has been added and placed, so that the ambience finds it among its
        // children.
        ambience.Init();
        float left = 0, right = 0;
        // The listener is at the origin with his right along x, so the sign of a point's x is the
        // side it is heard on.
        ambience.GetVolume({.center = {}, .right = {1, 0, 0}, .controlActor = {}}, left, right);
        EXPECT_FLOAT_EQ(left, c.left) << c.point.x;
        EXPECT_FLOAT_EQ(right, c.right) << c.point.x;
    }
}
