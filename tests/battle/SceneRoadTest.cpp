/*
 * Plays the story's scenes in the whole game, from the camp or during a battle, and watches that
 * they go on, can be skipped and do not swallow input. Scripted commands given through Do open the
 * scene, then FramesUntil runs frames until a condition holds. A spoken line is recognised by the
 * scene's timeline being paused, and the time at which it stands tells one line from another. The
 * tests need the built scene templates, since the names of the scenes are read from that
 * directory.
 */
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "engine/ui/UISystem.h"
#include "tests/battle/MadeModels.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {

/// The story's scenes from the collection, with their figures.
class SceneRoadTest : public RoadFixture {
protected:
    // The names go into a sorted set, so the first scene is the same for every test, in whatever
    // order the directory lists its files.
    SceneRoadTest() {
        AssetLoader<const Model>::load = [this](const String& name) { return models.Find(name); };
        for (const auto& file : std::filesystem::directory_iterator(home / "built/template/scene"))
            if (const std::string name = file.path().stem(); name.starts_with("CSIG_")) scenes.insert(name);
    }
    // The loader refers to this fixture's models and would outlive them, so it is taken away here.
    ~SceneRoadTest() override { AssetLoader<const Model>::load = nullptr; }

    /// How many lines were heard: the scene waits for each. It can be skipped in one of them, from 1.
    size_t Watch(const std::string& name, size_t skippedAt = 0) {
        EXPECT_EQ(Do("scene " + name + "\n wait CutsceneFrame 60"), "") << name;
        // A line lasts for many frames, but the paused timeline shows the same time in all of
        // them, so the set keeps it once.
        std::set<float> lines;
        // Asked again after each frame. It notes the line at which the scene stands, skips once
        // enough lines are noted, and is true when the camp is back. With skippedAt 0 nothing is
        // skipped.
        const auto isOver = [&] {
            CutsceneEvent* scene = CutsceneEventManager::IsPlaying() ? CutsceneEventManager::Instance().CurCutsceneEvt() : nullptr;
            const Timeline* timeline = scene ? scene->Cutscene() : nullptr;
            if (timeline && timeline->GetState() == Timeline::State::Paused) lines.insert(timeline->RunningTime());
            if (timeline && skippedAt && lines.size() == skippedAt) CutsceneEventManager::Instance().Skip();
            return IsIn(ViewType::CampView);
        };
        EXPECT_TRUE(FramesUntil(isOver)) << name;
        // The camp may be in view while input is still blocked; waiting for its release lets the
        // next scene be started.
        EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked(); })) << name;
        return lines.size();
    }

    std::set<std::string> scenes;
    MadeModels models;
};

TEST_F(SceneRoadTest, OneIsToldToItsEndOrSkipped) {
    ASSERT_FALSE(scenes.empty());
    GoToCampAsNewGuest();
    EXPECT_GT(Watch(*scenes.begin()), 2u);
    EXPECT_EQ(Watch(*scenes.begin(), 1), 1u);
}

TEST_F(SceneRoadTest, WhoeverTurnsItsLinesByTheBackKeyStaysBetweenThem) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("scene " + *scenes.begin() + "\n wait CutsceneFrame 60"), "");
    // Between two lines: the scene plays on, nobody speaks and input is not blocked. A back key
    // pressed there must not end the scene.
    const auto isSilent = [] {
        return CutsceneEventManager::IsPlaying() && !SpeechManager::Instance().CurSpeech() && !UIBlockerManager::IsBlocked();
    };
    ASSERT_TRUE(FramesUntil(isSilent));
    EXPECT_EQ(Do("key escape\n sleep 1"), "");
    EXPECT_TRUE(CutsceneEventManager::IsPlaying());
}

TEST_F(SceneRoadTest, WhoComesInWhenItBeginsDoesntKeepFingersFromIt) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("battle 101020 30 1\n wait BattleView 60\n wait Touch 60"), "");
    ASSERT_TRUE(FramesUntil([] { return Stage::PlayerActor() && !UIBlockerManager::IsBlocked(); }));
    CameraController& camera = *CameraController::Instance();
    // An entrance is still being shown when the scene begins and is stopped after that. Its end
    // must leave the fingers free and the scene playing.
    camera.StartCameraAnimation(*Stage::PlayerActor(), CameraAnimationType::Boss, &App().GetWorld().Create("Eye"), 30, false);
    ASSERT_TRUE(camera.IsPlayingCameraAnimation());
    ASSERT_EQ(Do("scene " + *scenes.begin() + "\n wait CutsceneFrame 60"), "");
    camera.StopCameraAnimation(nullptr);
    EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked(); }));
    EXPECT_TRUE(CutsceneEventManager::IsPlaying());
}

/// As after a fight, where nobody sees the last foe fall and stops at once.
TEST_F(SceneRoadTest, WhoeverStrikesOnLosesNoWordBeforeHeRests) {
    GoToCampAsNewGuest();
    // The time at which the scene stands at a line, or -1 if there is no scene or it is not
    // standing, so that 0 or more means that somebody speaks.
    const auto line = [] {
        const CutsceneEvent* scene = CutsceneEventManager::IsPlaying() ? CutsceneEventManager::Instance().CurCutsceneEvt() : nullptr;
        const Timeline* timeline = scene ? scene->Cutscene() : nullptr;
        return timeline && timeline->GetState() == Timeline::State::Paused ? timeline->RunningTime() : -1;
    };
    // Frames of rest after a blow. The lambda reads it by reference, so a change below alters the
    // rhythm of the blows that follow.
    int pause = 0;
    const auto strike = [&] {
        // Down and up take a frame each: a blow lasts 0.2 seconds, or 0.9 with a pause of 7.
        for (const InputEvent::Kind kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent event;
            event.kind = kind;
            event.finger = 1;
            event.position = {0.5f, 0.86f};
            App().GetWorld().Service<UISystem>().Handle(event);
            App().Frame(0.1f);
        }
        for (int i = 0; i < pause; ++i) App().Frame(0.1f);
    };
    ASSERT_EQ(Do("battle 101020 30 1\n wait BattleView 60\n wait Touch 60\n scene " + *scenes.begin()), "");
    const auto speaks = [&] {
        strike();
        return line() >= 0;
    };
    // The blows go on while the first line is awaited, so it appears under a finger that is
    // already busy.
    ASSERT_TRUE(FramesUntil(speaks));
    const float first = line();
    for (int i = 0; i < 6; ++i) strike();
    pause = 7;  // skill by skill
    for (int i = 0; i < 2; ++i) strike();
    pause = 0;
    EXPECT_EQ(line(), first);
    // 1.4 seconds without a touch count as rest, while the gaps of about 0.7 before did not. After
    // this a tap may turn the line.
    for (int i = 0; i < 14; ++i) App().Frame(0.1f);
    for (int i = 0; i < 3; ++i) strike();  // the first may only end the writing
    EXPECT_GT(line(), first);
}

TEST_F(SceneRoadTest, WhoeverHasFallenInTheFightGetsUpBeforeHeSaysHisLine) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("scene CSIG_01_02B\n wait CutsceneFrame 60"), "");
    GameObject* dovan = CutsceneHelper::Find("CSIG_01_02B")->Object().Find("dovan");
    ASSERT_TRUE(dovan);
    dovan->Add<HelpedUp>().raceType = 1;
    EXPECT_EQ(Do("wait \"One up again\" 60\n wait \"Then who wrote\" 60"), "");
    // A second fall of the same race, on a new object, gets another text, so the first one is
    // remembered outside the object.
    HelpedUp& again = App().GetWorld().Create("Fallen again").Add<HelpedUp>();
    again.raceType = 1;
    EXPECT_EQ(again.GetUp(), "SpeechBalloon_HelpedUpAgain_1") << "not in the same words";
}

/// Takes a while: --gtest_also_run_disabled_tests.
TEST_F(SceneRoadTest, DISABLED_EachIsToldToItsEndOrSkippedInAnyLine) {
    GoToCampAsNewGuest();
    for (const std::string& name : scenes) {
        // The first run counts the lines, then the scene is played once more for each of them: one
        // with five lines runs six times.
        const size_t lines = Watch(name);
        EXPECT_GT(lines, 2u) << name;
        for (size_t line = 1; line <= lines; ++line) EXPECT_EQ(Watch(name, line), line) << name;
    }
}

}  // namespace game
