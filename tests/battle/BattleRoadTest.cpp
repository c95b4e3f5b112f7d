/*
 * Plays the way from the camp into battles and out again with the whole game running against a
 * sandbox server. Screens are worked by small scripts given to Do, which answers with an empty
 * text when all went well, while the tests reach into the stage, the players and the time directly
 * to bring about what would take long to play. FramesUntil lets frames pass until a condition
 * holds, and its answer has to be checked. The later fixture adds the tale told at the beginning,
 * with a player who reads, walks and strikes. Many tests end in the camp, because leaving is what
 * is most easily broken.
 */
#include "account/team/GameOptionManager.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/intro/IntroTutorial.h"
#include "battle/show/report/ReportViewParam.h"
#include "battle/show/report/UIBattleRecordPopup.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/BattleViewController.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIPlayerController.h"
#include "battle/show/speech/Speech.h"
#include "core/TimeController.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/BattleTables.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/input/Buttons.h"
#include "engine/model/Figure.h"
#include "engine/scene/SceneCamera.h"
#include "screens/manor/MercenarySlotView.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "server/GameClient.h"
#include "tests/battle/BattleSources.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILock.h"

namespace game {

/// From the camp into a battle and out of it again, as a player goes.
class BattleRoadTest : public RoadFixture {
protected:
    // A view becomes the current one while it is still loading, so both have to be asked before
    // anything in it is touched.
    static bool Shows(ViewType view) { return ViewLoader::Instance().CurrentViewType() == view && !ViewLoader::Instance().IsLoading(); }
    void OpenMission() {
        ViewLoader::Instance().Push(ViewType::NormalMissionView);
        EXPECT_EQ(Do("wait \"Take the Yard\"\n tap \"Take the Yard\"\n wait \"Who goes\""), "");
    }
    static constexpr const char* TurnBack = "wait \"Turn back now?\"\n tap No";  // what glows is to go on
    // Goes in by the mission screen and leaves as soon as the battle is played. What comes next, a
    // report or the mission screen, is left to the caller, since it depends on the server's
    // answer.
    void SetOutAndTurnBack() {
        EXPECT_EQ(Do("tap Go"), "");
        EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
        BattleView::Instance()->Exit();
        EXPECT_EQ(Do(TurnBack), "");
    }

    // Pushes the battle directly, without the mission screen and its Go button. The push only
    // begins the loading; the caller has to wait for the view.
    static void GoToYard() {
        const auto battle = std::make_shared<BattleViewParam>();
        battle->levelSceneNames = {"Battle_Yard"};
        battle->contentsType = BattleContentsType::Mission;
        battle->stageData = BattleViewParam::StageOf(300023);
        ViewLoader::Instance().Push(ViewType::BattleView, battle);
    }
    // Unlike a script, this hands over the event and lets no frame pass. The caller decides when
    // time goes on, or checks what happens without any.
    static constexpr auto touch = [](InputEvent::Kind kind, Vec2 place, int finger) {
        InputEvent event;
        event.kind = kind;
        event.finger = finger;
        event.position = place;
        Application::Instance()->Handle(event);
    };
    void LetTimeBeSlowed() {
        // The former hook is copied into usual before the assignment replaces it, so it goes on
        // being called. Without this the TimeController's scales wouldn't reach the world, and
        // nothing would be seen to slow down.
        app.beforeFrame = [this, usual = app.beforeFrame](float seconds) {
            if (usual) usual(seconds);
            app.GetWorld().SetTimeScale(TimeController::Instance().Update(seconds));
        };
    }
    // Takes every T out of the world. Find has to stop seeing an object once it is destroyed,
    // otherwise the loop wouldn't end.
    template <class T>
    static void Take() {
        while (T* there = Application::Instance()->GetWorld().Find<T>()) there->GetWorld().Destroy(*there);
    }

    const BattleSources sources;
};

TEST_F(BattleRoadTest, AReportEndsEveryBattleAndAServerThatRefusesItLeavesAWayBack) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    OpenMission();
    SetOutAndTurnBack();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
    // Turning back is a defeat, and still the server is told of it exactly once.
    EXPECT_FALSE(ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView)->isWin);
    EXPECT_EQ(sandbox->TimesExecuted("EndMissionBattle"), 1);
    ASSERT_EQ(Do("tap \"Back\""), "");
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::NormalMissionEntryView); }));

    // The refusal is set after the first battle was settled, so it meets the second. No report can
    // be shown then: the mission screen comes back with the reason.
    sandbox->Refuse("EndMissionBattle", "Mission_NoBattle");
    SetOutAndTurnBack();
    EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::NormalMissionEntryView); }));
    EXPECT_EQ(Do("wait \"The server doesn't know of this battle\" 2"), "");
}

TEST_F(BattleRoadTest, ABattleThatPlaysItselfIsWonAndLeadsBackToTheCamp) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::FullAuto);
    constexpr int32_t NotLearntYet = 1;  // chosen for an older one of his kind
    // A skill he can't have yet is chosen for each hero before the battle starts, and the buttons
    // below must still have something to show.
    for (const auto& hero : Team().actors)
        Session::Instance().TeamSaveData()->SetCurrentlySelectedFriendSkillByRaceType(hero->race, NotLearntYet);
    OpenMission();
    ASSERT_EQ(Do("tap Go"), "");
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    constexpr int32_t WonBefore = 1 << 7;  // no battle of this stage brings it
    // A star from an earlier time, at a bit this battle can't bring. It shows whether the report
    // adds to the old stars or replaces them.
    Team().GetMission(BattleView::Instance()->Param()->missionType)->ranks = {WonBefore};
    // In full automatic nobody is steered, but the buttons must be there and have their skills.
    EXPECT_EQ(PlayerController::Instance().ControlActor(), nullptr);
    const UIPlayerController* buttons = UIPlayerController::Controller();
    ASSERT_TRUE(buttons);
    for (const UISkillControllerBase* button :
         {buttons->Skills()[0].Get(), static_cast<UISkillControllerBase*>(buttons->NonControlHeroSkills()[0].Get())})
        EXPECT_TRUE(button->Skill() && button->Object().IsActive()) << "one sees what they use, and can ask for it";
    // Told means that the server has carried the call out and that the client waits for no answer
    // any more.
    const auto isTold = [this] { return sandbox->TimesExecuted("EndMissionBattle") == 1 && !GameClient::Instance().HasAnyRequest(); };
    ASSERT_TRUE(FramesUntil(isTold));
    // The result is sent before the report opens. Were it sent with the report, closing the game
    // during the cheering would lose the victory.
    EXPECT_TRUE(Shows(ViewType::BattleView)) << "whoever closes the game before he has seen his victory has won";
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
    const auto report = ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView);
    EXPECT_TRUE(report->isWin);
    EXPECT_EQ(report->clearRank & 1, 1);  // the first star is for the victory
    EXPECT_EQ(report->clearRank & WonBefore, WonBefore) << "stars stay won";
    EXPECT_EQ(sandbox->TimesExecuted("EndMissionBattle"), 1);
    // The end of a battle may slow several layers of time; by the time of the report they must all
    // run as usual again.
    for (const TimeLayerType layer : {TimeLayerType::Die, TimeLayerType::Action, TimeLayerType::System, TimeLayerType::Dev})
        EXPECT_EQ(TimeController::Instance().GetTimeScale(layer), 1);
    EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked(); }));
    // Enter after half a second is still meant for something else and is ignored. After five more
    // seconds the same key leads out.
    EXPECT_EQ(Do("key enter\n sleep 0.5"), "");
    EXPECT_TRUE(Shows(ViewType::ReportView)) << "whoever still turns lines sees first what he has found";
    EXPECT_EQ(Do("sleep 5\n key enter\n gone ReportView 60"), "");
}

/// Whatever is taken away is named in the log, and the player gets out.
TEST_F(BattleRoadTest, WhatABattleLacksIsNamedAndHoldsNobody) {
    constexpr auto takeNothing = [] {};
    // Scene objects can only be taken once the level is there, and rows have to go before the
    // battle reads them. Hence two functions, called at different moments.
    struct {
        const char* what;
        void (*take)();  // from the scene
        void (*takeRows)();
    } cases[] = {
        {"a camera area", Take<CameraArea>, takeNothing},
        {"a start point", Take<StartPoint>, takeNothing},
        {"a mind", takeNothing, [] { BehaviorTree::load = [](const String&) { return Ptr<const Json>(); }; }},
        {"a skill bound to Attack1", takeNothing,
         [] {
        // The rows stay, but no skill is bound to a state any more, so looking for the one of
        // Attack1 finds nothing.
        for (const auto& [type, skill] : SkillRows().skillDataMap) skill->animationTypes = Empty;
    }},
    };
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    for (const auto& c : cases) {
        // A fresh capture for each case, so a line from the case before can't be taken for this
        // one's.
        const LogCapture log;
        c.takeRows();
        // Called when the scene is loaded and the view hasn't started yet, which is the moment at
        // which a lack has to be noticed.
        const Subscription taking = ViewLoader::Instance().onBeforeStartupView.Add([&c](ViewBase&) { c.take(); });
        GoToYard();
        EXPECT_TRUE(FramesUntil([&] { return log.Has(c.what); })) << c.what;
        // Taken off before the way back, so that the views that follow keep their things and
        // nobody holds a reference to this case.
        ViewLoader::Instance().onBeforeStartupView.Remove(taking);
        BattleView::Instance()->Exit();
        EXPECT_EQ(Do(TurnBack), "") << c.what;
        EXPECT_TRUE(IsInCamp()) << c.what;
    }
}

/// Companies that meet are nowhere in the table of stages.
struct MeetingMode : GameMode_Normal {
    // It differs from the normal mode in this trait alone, so the battle must manage without a
    // stage row where a normal one would look it up.
    MeetingMode() { traits.hasStageData = false; }
};
constexpr auto Meeting = GameModeType(90001);
// Both objects stand at namespace level and are built before a test runs. The battle below then
// names the mode by its number alone.
const ModeOf<MeetingMode> meeting(Meeting);
const LookOf look({Meeting}, {.canPlayStartCameraAnim = true});

TEST_F(BattleRoadTest, ABattleThatHasNoRowIsFoughtAndTheBackKeyOnlyRestsIt) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const auto battle = std::make_shared<BattleViewParam>();
    battle->levelSceneNames = {"Battle_Yard"};
    // No stageData is set: the mode is all this battle has to go by.
    battle->modeType = Meeting;
    ViewLoader::Instance().Push(ViewType::BattleView, battle);
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    GameOptionManager::Instance().SetPlayerControllerType(PlayerControllerType::Touch);
    IActor& hero = *Stage::PlayerActor();
    // In touch control the skill waits for a target, which leaves a command pending. Resting has
    // to clear it, or he would go on waiting with it afterwards.
    PlayerController::Instance().PrepareSkill(*hero.SkillSystem().GetBindingSkill(AnimationStateType::Skill1), 5);
    EXPECT_TRUE(hero.ControlSystem().HasUserCommand()) << "he waits until somebody is pointed out";
    // In a battle the way back only pauses. The view stays, and leaving would take another step.
    ViewLoader::Instance().BackToPrev();
    EXPECT_TRUE(FramesUntil([] { return PlayerController::Instance().ControlState() == ControlState::Paused; }));
    EXPECT_TRUE(Shows(ViewType::BattleView));
    EXPECT_FALSE(hero.ControlSystem().HasUserCommand());
}

TEST_F(BattleRoadTest, WhoeverIsAskedInABattleWhetherToDeleteTheCompanyCanKeepIt) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    // The question lies on top of the settings, which lie on top of the pause. The short sleeps
    // let one of them settle before the next tap, and the last line waits until the question is
    // closed.
    EXPECT_EQ(Do("sleep 0.5\n key escape\n wait \"Go on\"\n sleep 0.5\n tap \"Settings\"\n wait DeleteTeam\n sleep 0.5\n tap DeleteTeam\n"
                 "wait \"won't go on.\"\n sleep 0.5\n tap \"Keep it\"\n gone \"Keep it\""),
              "");
}

TEST_F(BattleRoadTest, TheRecordOfABattleAgainstOthersTellsOfBothSidesOrOfOne) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    List<Ptr<BattleStat>> stats = Empty;
    for (const int32_t race : {1, 2, 3, 4}) {
        const auto stat = std::make_shared<BattleStat>();
        const bool isOwn = race < 3;
        stat->race = race;
        stat->teamFlag = isOwn ? 1 : 2;
        stat->teamId = isOwn ? Team()._id : String("rival");
        // Each damage names its fighter: 1,001 and 1,002 are ours, 1,003 and 1,004 theirs. The
        // numbers on the screen therefore tell whose rows are shown.
        stat->damageDealt = 1000 + race;
        stats.push_back(stat);
    }
    UIBattleRecordPopup::Show(stats, 75, nullptr);
    // At first both sides are in the list. Each tab has to bring a row of its own side and take a
    // row of the other away; checking one without the other would miss a filter that does nothing.
    EXPECT_EQ(Do("wait \"1,004\"\n wait \"1,001\"\n tap \"Ours\"\n wait \"1,002\"\n gone \"1,004\"\n tap \"Theirs\"\n wait \"1,003\"\n "
                 "gone \"1,002\""),
              "");
}

TEST_F(BattleRoadTest, UsedUpTriesCanBeBought) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const MissionData* data = RowOf::Mission(int32_t(MissionType::Conquest));
    // The row itself is changed, and before the mission opens, so a single battle is enough to use
    // up the day's tries.
    const_cast<MissionData*>(data)->maxBattleCnt = 1;
    OpenMission();
    SetOutAndTurnBack();
    ASSERT_EQ(Do("wait \"Back\" 60\n tap \"Back\"\n wait \"0 left today\""), "");

    const int32_t crystal = Team().crystal;
    ASSERT_EQ(Do("tap OneMore\n wait \"One more battle?\"\n tap Buy\n wait \"1 left today\""), "");
    // The first purchase costs what the first entry of chargeCosts says. The price is read from
    // the row, so the test holds when the table changes.
    EXPECT_EQ(Team().crystal, crystal - data->chargeCosts.front()->point);
    SetOutAndTurnBack();  // the server agrees
    EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
}

TEST_F(BattleRoadTest, NobodySetsOutForWhatHeCantCarry) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    OpenMission();
    // A reference into the team: what is assigned to it changes the gold the game sees.
    int32_t& purse = Team().gold;
    // Two billion is close to the most an int32_t holds, 2,147,483,647, so there is no room left
    // for what a battle brings.
    const int32_t had = std::exchange(purse, 2000000000);
    EXPECT_EQ(Do("tap Go\n sleep 1"), "");
    // The client has to stop by itself, before it asks the server. With the old purse the same
    // button sends the call, which shows that the gold was the reason.
    EXPECT_EQ(sandbox->TimesExecuted("StartMissionBattle"), 0);
    purse = had;
    SetOutAndTurnBack();
    EXPECT_EQ(sandbox->TimesExecuted("StartMissionBattle"), 1);
}

/// A game that is fought again has nothing to tell, and is seen to its end all the same.
TEST_F(BattleRoadTest, WhoeverClosesTheGameWhileTheWinnersCheerHasWon) {
    GoToCampAsWorkbench();
    struct {
        // The way leads into the battle, and told names the call that reports it. The second case
        // shares its name with the first: watching again adds no call, so the count has to stay at
        // 1.
        const char *way, *told;
    } cases[] = {
        {"enlist\n open FlagPvpView\n wait \"Fight\" 60\n tap \"Fight\"\n wait \"Tactics\" 60\n tap \"Fight\"", "EndFlagPvpBattle"},
        {"tap \"Watch again\"", "EndFlagPvpBattle"},
        {"open ManorDefenseView\n wait \"Choose who goes\" 60\n tap \"Choose who goes\"\n wait \"Fill all\" 60\n tap \"Fill all\"\n"
         "tap \"Ready\"\n wait \"Hold the door\" 60\n tap \"Hold the door\"",
         "EndManorDefenseBattle"},
    };
    const Ptr<ManorSchema> manor = Team().GetManorDefense()->GetManor(1);
    // The tower is placed on the first layout only. At the end it is looked for on the second,
    // where the game itself must have brought it.
    manor->GetLayout(0)->AddTower(std::make_shared<TowerLayoutSchema>(TowerLayoutSchema{1, 0.5f, -3.5f}));
    for (const auto& c : cases) {
        SCOPED_TRACE(c.way);
        ASSERT_EQ(Do(c.way), "");
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
        // The victory is declared instead of fought for, so what follows begins at a known moment.
        Stage::Instance()->Decide(BattleResult::GameClear);
        ASSERT_TRUE(FramesUntil([&] {
            // Frames of zero length keep the game alive without letting its time run while the
            // server answers. Otherwise a slow answer would come after the cheering, and the check
            // below would depend on the speed of the machine.
            for (; GameClient::Instance().HasAnyRequest(); std::this_thread::sleep_for(breath)) Frame(0);  // time stands until the answer
            return sandbox->TimesExecuted(c.told) == 1;
        }));
        // Told already, and the report isn't open yet: whoever closes the game now has lost
        // nothing.
        EXPECT_TRUE(Shows(ViewType::BattleView));
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
        EXPECT_EQ(Do("wait \"Who did what\" 60\n sleep 3"), "");
    }
    EXPECT_EQ(Do("tap \"Back to the manors\"\n wait \"Choose who goes\" 60"), "") << "they rest now, and it is the next squad's turn";
    EXPECT_TRUE(FramesUntil([&] { return manor->GetLayout(1)->FindTower(1) != nullptr; })) << "it stands at the next step, too";
    // One save for the whole way, however many screens it has led through.
    EXPECT_EQ(sandbox->TimesExecuted("SaveManorLayout"), 1);
}

TEST_F(BattleRoadTest, TwoWhomAManorMayCallTradePlaces) {
    GoToCampAsWorkbench();
    // Used twice, on the server's team and on the client's, because both must know the same two
    // mercenaries before the screen opens.
    const auto hire = [](TeamSchema& team) {
        for (const int32_t hand : {1, 2}) team.GetManorDefense()->mercs.push_back(std::make_shared<MercenarySchema>(MercenarySchema{hand}));
    };
    sandbox->Change(Team()._id, hire);
    hire(Team());
    ViewLoader::Instance().Push(ViewType::ManorDefenseMercenarySlotView, std::make_shared<ManorDefenseMercenarySlotViewParam>());
    const Ptr<ManorSchema> manor = Team().GetManorDefense()->GetManor(1);
    ASSERT_EQ(Do("wait HandCard\n sleep 1\n tap HandCard 1"), "");
    // A slot holds a mercenary's number, and 0 means that it is free. The first card fills the
    // first slot, the second one the next.
    ASSERT_TRUE(FramesUntil([&] { return manor->mercSlots == List<int32_t>{1, 0, 0, 0}; }));
    ASSERT_EQ(Do("sleep 1\n tap HandCard 2"), "");
    ASSERT_TRUE(FramesUntil([&] { return manor->mercSlots == List<int32_t>{1, 2, 0, 0}; }));
    EXPECT_EQ(Do("tap HandCard 1\n sleep 1"), "");
    // From 1, 2 the tap on the first card makes 2, 1. Both stay called, and no slot becomes empty.
    EXPECT_EQ(manor->mercSlots, (List<int32_t>{2, 1, 0, 0})) << "whoever was chosen last isn't sent away";
}

TEST_F(BattleRoadTest, ABattleOnTheRoundStageThatBrokeOffIsCountedHereAsByTheServers) {
    GoToCampAsWorkbench();
    ASSERT_EQ(
        Do("enlist\n open FlagPvpView\n wait \"Fight\" 60\n tap \"Fight\"\n wait \"Tactics\" 60\n tap \"Fight\"\n wait BattleView 60"), "");
    // The view is opened out of the running battle, which breaks it off without a result. The
    // screen has to count that as a try made and offer the next one.
    EXPECT_EQ(Do("open FlagPvpView\n wait \"Try again\" 60\n kept"), "");
}

/// Whoever leaves in the middle of a fight pays for it. Between two doors nobody fights, and none opens while he rests or is on his way
/// out.
TEST_F(BattleRoadTest, ABreakBetweenTwoDoorsCostsNoPoints) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("enlist\n open SurvivalPvpView\n wait \"Go in\"\n tap GoIn\n wait \"Open it\"\n tap \"Open it\"\n wait BattleView 60"),
              "");
    // Fells the other side again in every frame until the server has been asked for the next
    // round, so those who come in late fall as well.
    ASSERT_TRUE(FramesUntil([this] {
        // The list is copied first, since a death may change it while it is walked. The references
        // are tested for null because one of them may be gone by his turn.
        const std::vector<Ref<IActor>> all(ActorManager::Instance().Actors().begin(), ActorManager::Instance().Actors().end());
        for (const auto& actor : all)
            if (actor && actor->TeamFlag == TeamFlagType::Blue && !actor->IsDead()) actor->Dead(nullptr);
        return sandbox->TimesExecuted("GoToNextSurvivalPvpCycle") == 1;
    }));
    // He rests for six seconds while the door is waiting, and goes on for four more before he
    // leaves. Had the next round opened meanwhile, leaving would count as flight.
    ASSERT_EQ(Do("wait \"Leave the house\"\n tap Pause\n wait GoOn\n sleep 6"), "");
    ASSERT_EQ(Do("tap GoOn\n sleep 4\n tap \"Leave the house\"\n wait \"Take a break\"\n tap \"Take a break\""), "");
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::SurvivalPvpView); }));
    EXPECT_EQ(Do("wait \"A round waits\""), "");
    // The leaving is counted, but without a penalty.
    EXPECT_EQ(Team().survivalPvpEntry->exitCnt, 1);
    EXPECT_EQ(Team().survivalPvpEntry->penaltyCnt, 0);
}

TEST_F(BattleRoadTest, WhoStopsASeriesLeadsOn) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const auto battle = std::make_shared<BattleViewParam>();
    battle->levelSceneNames = {"Battle_Yard"};
    battle->contentsType = BattleContentsType::Mission;
    battle->stageData = BattleViewParam::StageOf(300023);
    // A series steers everybody by itself, whatever the player has chosen. That is why no one is
    // under control below, although he chose the half automatic mode.
    battle->doContinuousBattle = true;
    GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::SemiAuto);
    ViewLoader::Instance().Push(ViewType::BattleView, battle);
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    EXPECT_EQ(PlayerController::Instance().ControlActor(), nullptr);
    ASSERT_EQ(Do("wait \"Repeating\"\n tap Stop"), "");
    EXPECT_TRUE(FramesUntil([] { return PlayerController::Instance().ControlActor() != nullptr; }));
    // Stopping gives the hero back and returns to the mode from before the series, not to one
    // without any help.
    EXPECT_EQ(Stage::CurrentMode().AutoBattleMode(), AutoBattleModeType::SemiAuto) << "as he had chosen before";
}

TEST_F(BattleRoadTest, ASeriesWhoseNextBattleIsRefusedEndsAndHoldsNobody) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    OpenMission();
    const int32_t type = int32_t(MissionType::Conquest);
    const StageData& stage = *RowOf::Stage(RowOf::Mission(type)->GetStageIdByDegree(0));
    // Begun in the way the mission screen does it, with the flag for a series set, so the report
    // will ask for the next battle by itself.
    StartMissionBattleUtil::StartMission(stage, Team().GetMission(type), SquadSchema::MainSquadIdx, true, nullptr, false);
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    // Set once the first battle is being played: its own start went through, and the refusal waits
    // for the next.
    sandbox->Refuse("StartMissionBattle", "Mission_NoBattleLeft");
    Stage::Instance()->Decide(BattleResult::GameClear);
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
    const auto* report = ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView);
    EXPECT_TRUE(report->doContinuousBattle);
    // The flag in the report's parameter goes out when the series ends. Until then the screen
    // would still be counting on another battle.
    ASSERT_TRUE(FramesUntil([report] { return !report->doContinuousBattle; }));
    // The refusal mustn't leave the button dead; a tap leads into a battle again.
    EXPECT_EQ(Do("tap \"Once more\""), "") << "the button works again";
    EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView); }));
}

TEST_F(BattleRoadTest, ABattleWithoutAStageOrRulesLeadsBack) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // With 0 the battle has neither a stage nor a mode. With 300023 it has a stage, but its mode
    // has no rules.
    for (const int32_t stage : {0, 300023}) {
        const auto nothing = std::make_shared<BattleViewParam>();
        nothing->levelSceneNames = {"Battle_Yard"};
        if (stage) nothing->stageData = BattleViewParam::StageOf(stage);
        if (stage) nothing->modeType = GameModeType::Custom;  // which only chooses a layout
        ViewLoader::Instance().Push(ViewType::BattleView, nothing);
        // Loading isn't asked about here: such a battle never gets as far as being played, so
        // Shows could wait in vain.
        ASSERT_TRUE(FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView; })) << stage;
        EXPECT_TRUE(IsInCamp()) << stage;
    }
}

/// Whatever goes on, and however one leaves: the next screen can be touched, and time runs as ever.
TEST_F(BattleRoadTest, EveryMomentOfABattleCanBeLeftInEveryWay) {
    struct Moment {
        const char* name;
        // bring starts the moment, isThere is asked once a frame until it has come, and pass ends
        // what the player couldn't end himself. They are plain function pointers, so the lambdas
        // below can't capture anything.
        void (*bring)();
        bool (*isThere)();
        void (*pass)() = [] {};  // what one can't get out of by hand
    };
    // Static, because the lambdas without captures below could not use an ordinary local. It is
    // asked anew each time, as every battle has another hero.
    static constexpr auto hero = [] { return PlayerController::Instance().ControlActor(); };
    const Moment moments[] = {
        {"the beginning", [] {}, [] { return BattleView::Instance() != nullptr; }},
        {"fingers that lead and aim",
         [] {
        // Finger 5 presses and drags over the field while finger 6 holds a button, given in pixels
        // of a 1280 by 720 picture. Both stay down while the battle is left, and are lifted at the
        // end of the round.
        touch(InputEvent::Kind::PointerDown, {0.4f, 0.6f}, 5);
        touch(InputEvent::Kind::PointerMove, {0.5f, 0.6f}, 5);
        touch(InputEvent::Kind::PointerDown, {1028.0f / 1280, 636.0f / 720}, 6);
    }, [] { return hero() != nullptr; }},
        {"a great moment", [] { ActorManager::Instance().AddFocusTimeState(*hero(), true); },
         [] { return ActorManager::Instance().FocusTimeStateCount() > 0; }},
        {"an entrance",
         [] {
        static GameObject* eye = nullptr;
        eye = &Application::Instance()->GetWorld().Create("Eye");
        CameraController::Instance()->StartCameraAnimation(*hero(), CameraAnimationType::Boss, eye, 30, false);
    }, [] { return CameraController::Instance()->IsPlayingCameraAnimation(); },
         [] { CameraController::Instance()->StopCameraAnimation(nullptr); }},
        {"a rest", [] {},
         [] {
        // Toggles only while he isn't resting yet, so asking again in the next frame doesn't wake
        // him.
        if (PlayerController::Instance().ControlState() != ControlState::Paused) BattleView::Instance()->ToggleGameState();
        return PlayerController::Instance().ControlState() == ControlState::Paused;
    }},
        {"the leader's fall",
         [] {
        IActor* leader = hero();
        leader->SetCurHp(0);
        leader->Dead(nullptr);
    },
         [] {
        // His fall may decide the battle at once or slow the time for his death. Either shows that
        // it has been noticed.
        return BattleView::Instance()->Result() != BattleResult::None || TimeController::Instance().GetTimeScale(TimeLayerType::Die) < 1;
    }},
        {"the victory", [] { Stage::Instance()->Decide(BattleResult::GameClear); },
         [] { return BattleView::Instance()->Result() != BattleResult::None; }},
    };
    // Ways stands last and so gives the number of ways. Seven moments in four ways make 28
    // battles, one after another in the same game, so whatever one leaves behind meets the next.
    enum Way { Menu, BackKey, Away, LineLost, Ways };
    LetTimeBeSlowed();
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    for (const Moment& moment : moments)
        for (int way = 0; way < Ways; ++way) {
            SCOPED_TRACE(std::string(moment.name) + ", way " + std::to_string(way));
            GoToYard();
            // The beginning is the time before the battle is played, so waiting for that would
            // miss it.
            const bool begins = moment.name == std::string("the beginning");
            ASSERT_TRUE(FramesUntil([begins] { return Shows(ViewType::BattleView) && (begins || BattleView::Instance()->IsPlayed()); }));
            moment.bring();
            ASSERT_TRUE(FramesUntil([&moment] { return moment.isThere(); }));
            // The key comes on top of whatever the moment shows, and then the battle is left as in
            // the other ways.
            if (way == BackKey) EXPECT_EQ(Do("key escape\n sleep 0.3"), "");
            for (const auto kind : {InputEvent::Kind::Background, InputEvent::Kind::Foreground}) {
                InputEvent event;
                event.kind = kind;
                // Going away and coming back follow each other at once, without a frame between
                // them.
                if (way == Away) app.Handle(event);
            }
            if (way == LineLost) {
                // Here no button leads out: the game has to find its own way from the lost line to
                // the first screen, and from there home.
                GameClient::Instance().Disconnect();
                ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
                ASSERT_TRUE(ComesHome());
            } else {
                moment.pass();
                // A battle that is already decided ends by itself, and there is nothing to ask.
                // Otherwise he leaves by the question.
                if (BattleView::Instance()->Result() == BattleResult::None) {
                    BattleView::Instance()->Exit();
                    ASSERT_EQ(Do(TurnBack), "");
                }
                ASSERT_TRUE(IsInCamp());
            }
            EXPECT_EQ(Do("sleep 0.5"), "");  // what comes late mustn't stay either
            // The two things a battle can leave behind that the next screen suffers from: a
            // blocker that swallows touches, and a time that doesn't run at its usual pace.
            EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked() && TimeController::Instance().TimeScale() == 1; }));
            // Lifted in every round, even if they were never put down, so that the next battle
            // doesn't begin with a finger held.
            for (const int finger : {5, 6}) touch(InputEvent::Kind::PointerUp, {}, finger);
        }
}

TEST_F(BattleRoadTest, GreatMomentsDontHideTheRestAndEntrancesOnlyPutItOff) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    IActor& hero = *PlayerController::Instance().ControlActor();
    // The focus time is held until it is removed by hand, so the pause has to appear in the middle
    // of it and not after it.
    ActorManager::Instance().AddFocusTimeState(hero, true);
    EXPECT_EQ(Do("sleep 0.5\n key escape\n wait \"Go on\"\n tap \"Go on\"\n sleep 0.5"), "");
    ActorManager::Instance().RemoveFocusTimeState(hero);

    GameObject& eye = app.GetWorld().Create("Eye");
    CameraController::Instance()->StartCameraAnimation(hero, CameraAnimationType::Boss, &eye, 30, false);
    InputEvent away;
    away.kind = InputEvent::Kind::Background;
    app.Handle(away);
    EXPECT_EQ(Do("sleep 0.5"), "");
    // The entrance isn't interrupted: the game still plays although it was sent away. The rest is
    // remembered and comes when the entrance stops.
    EXPECT_EQ(PlayerController::Instance().ControlState(), ControlState::Playing);
    CameraController::Instance()->StopCameraAnimation(nullptr);
    EXPECT_EQ(Do("wait \"Go on\""), "");

    BattleView::Instance()->Exit();
    EXPECT_EQ(Do(TurnBack), "");
    ASSERT_TRUE(IsInCamp());
    GoToYard();
    // Started but not yet played: a wish to rest at this point must be kept until there is
    // something to rest from.
    ASSERT_TRUE(FramesUntil([] { return BattleView::Instance() && BattleView::Instance()->IsStarted(); }));
    app.Handle(away);  // before it begins
    EXPECT_EQ(Do("wait \"Go on\""), "");
    // Next to nothing of the battle's time has passed, so the rest came right at its beginning.
    EXPECT_LT(Stage::CurrentMode().PlayTime(), 0.1f);
}

TEST_F(BattleRoadTest, AFingerThatIsHeldOnTheStickLeadsOnAfterARest) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GameOptionManager::Instance().SetPlayerControllerType(PlayerControllerType::Joystick);
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    ASSERT_EQ(Do("sleep 0.5"), "");
    const auto leads = [] { return !(PlayerController::Instance().ControlDirection() == Vec3{}); };
    touch(InputEvent::Kind::PointerDown, {0.1f, 0.84f}, 5);
    // Put down at 0.1 and drawn to 0.15: it is the distance between the two that gives a
    // direction.
    touch(InputEvent::Kind::PointerMove, {0.15f, 0.84f}, 5);
    ASSERT_TRUE(FramesUntil(leads));
    ASSERT_EQ(Do("key escape\n wait \"Go on\"\n sleep 0.5"), "");
    // Resting takes the direction away although the finger is still down.
    EXPECT_FALSE(leads());
    ASSERT_EQ(Do("tap \"Go on\""), "");
    // No new touch is sent. The finger that has been down all the time must count again once he
    // goes on.
    EXPECT_TRUE(FramesUntil(leads));
    touch(InputEvent::Kind::PointerUp, {0.15f, 0.84f}, 5);
    // Checked without a frame in between: lifting the finger stops him at once.
    EXPECT_FALSE(leads());
}

TEST_F(BattleRoadTest, ASkillSaysWhatItDoesWhileItsButtonIsHeldAndWaits) {
    struct Aims {  // it is used when the finger is lifted
        // The table is forgotten first and then given a single row, so the skill under test is the
        // only one with a rule for its control. The destructor forgets it again, and the next user
        // loads the real one.
        explicit Aims(SkillControlType type) {
            SkillControlDataTable::Forget();
            SkillControlDataTable::Instance().skillControlDatas = {{.modelName = "dovan",
                                                                    .animState = "skill1",
                                                                    .controlType = type,
                                                                    .defaultDirectionType = SkillDefaultDirectionType::Forward}};
        }
        ~Aims() { SkillControlDataTable::Forget(); }
    };
    // The time is slowed while a description is read. Without this hook the stage would run on as
    // usual, and the limit on passed below would fail.
    LetTimeBeSlowed();
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    // One kind aims and the other is used at once, and holding the button has to explain the skill
    // in both.
    for (const auto type : {SkillControlType::Direction, SkillControlType::Instant}) {
        SCOPED_TRACE(int(type));
        const Aims aims(type);
        GoToYard();
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
        ASSERT_EQ(Do("sleep 0.5"), "");
        float passed = 0;
        int used = 0;
        constexpr int32_t KindleTheHour = 1011;
        // Only this skill is counted, whatever else the hero uses in the meantime.
        Stage::PlayerActor()->Events().SkillUse.Add([&used](IActor&, Skill& skill) { used += skill.Type() == KindleTheHour; });
        // Adds up the stage's own time, which may run slower than that of the script.
        Stage::Instance()->Stepped.Add([&passed](float seconds) { passed += seconds; });
        // The finger stays down for more than three seconds, of which the stage may feel less than
        // 1.5.
        ASSERT_EQ(Do("finger 2 1055 530\n wait \"Sixty Minutes at Once\" 5\n sleep 3\n finger 2 up"), "");
        EXPECT_LT(passed, 1.5f) << "whoever reads isn't struck meanwhile";
        EXPECT_EQ(Do("gone \"Sixty Minutes at Once\" 5"), "");
        EXPECT_GT(passed, 1.5f);
        EXPECT_EQ(used, 0) << "he only read";
        // Sets the nearest foe down one step beside the hero, so a skill has somebody to strike,
        // and answers false if nobody is left within 100.
        const auto meetsSomebody = [] {
            const IActor& hero = *Stage::PlayerActor();
            IActor* foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), 100);
            if (foe) foe->SetPosition(hero.Position() + Vec3{-1, 0, 0});
            return foe != nullptr;
        };
        // A blow may take it from him: then he taps again. Once his friends have felled all, the battle is over.
        const auto goesOn = [] {
            return Shows(ViewType::BattleView) && Stage::Instance() && Stage::Instance()->Result() == BattleResult::None;
        };
        // The same point as in the finger lines, 1055 by 530 in a picture of 1280 by 720, as a
        // share of width and height.
        constexpr Vec2 Button{1055.0f / 1280, 530.0f / 720};
        // Finger 5 holds the skill ready, the second button is clicked meanwhile, and only then
        // the finger is lifted. That lifting would use the skill if the click hadn't taken it
        // back.
        if (goesOn() && meetsSomebody()) {
            touch(InputEvent::Kind::PointerDown, Button, 5);
            for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
                EXPECT_EQ(Do("sleep 0.1"), "");
                touch(kind, Button, SecondButton);
            }
            touch(InputEvent::Kind::PointerUp, Button, 5);
            EXPECT_EQ(Do("sleep 0.5"), "");
            EXPECT_EQ(used, 0) << "a click of the other button takes it back";
        }
        // Repeated while the skill hasn't come, five times at most, and a foe is fetched anew for
        // each try. The loop ends with the first use, so the count below must be exactly 1.
        for (int tries = 0; tries < 5 && used == 0 && goesOn() && meetsSomebody(); ++tries)
            EXPECT_EQ(Do("finger 2 1055 530\n sleep 0.1\n finger 2 up\n sleep 2"), "");
        // Without a battle or a foe there is nothing left to prove, so neither the count nor the
        // way back is checked.
        if (!goesOn() || !meetsSomebody()) break;
        EXPECT_EQ(used, 1);
        BattleView::Instance()->Exit();
        ASSERT_EQ(Do(TurnBack), "");
        ASSERT_TRUE(IsInCamp());
    }
}

TEST_F(BattleRoadTest, AFriendsGreatMomentDoesntTakeThePictureFromWhoeverAims) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    PlayerController& player = PlayerController::Instance();
    IActor& hero = *player.ControlActor();
    const auto& team = player.ControlGroup()->Actors();
    // The first in the group who is there and isn't the hero.
    const auto other = std::ranges::find_if(team, [&hero](const auto& one) { return one && one.Get() != &hero; });
    ASSERT_NE(other, team.end());
    IActor& friendly = **other;
    // The camera is forced onto a target by address; his object being that target is what makes
    // his moment seen.
    const auto isSeen = [&friendly] { return CameraController::Instance()->ForcedCameraTarget == &friendly.Object(); };
    const auto hasHisMoment = [&] {  // it ends with what he does just now
        // Begins the moment anew in each frame until one is found that holds at the end of the
        // frame. He is kept one step beside the hero, so distance can't be the reason why he isn't
        // shown.
        return FramesUntil([&] {
            friendly.SetPosition(hero.Position() + Vec3{1, 0, 0});
            ActorManager::Instance().EndFocusTime(friendly);
            ActorManager::Instance().BeginFocusTime(friendly);
            app.Frame(0.01f);
            return ActorManager::Instance().IsInFocusTime(friendly);
        });
    };
    ASSERT_TRUE(hasHisMoment());
    EXPECT_TRUE(isSeen());
    // Aiming begins while the friend already has the picture, and it must go back at once. Then
    // another moment begins during the aiming and mustn't take it either.
    player.PrepareSkill(*hero.SkillSystem().GetBindingSkill(AnimationStateType::Skill1), 5);
    app.Frame(0.01f);
    EXPECT_FALSE(isSeen()) << "it had begun before";
    ASSERT_TRUE(hasHisMoment());
    EXPECT_FALSE(isSeen());
    // After the aiming is over his moments are shown again, so the picture wasn't merely lost for
    // good.
    player.CancelPreparingSkill();
    ASSERT_TRUE(hasHisMoment());
    EXPECT_TRUE(isSeen());

    // Sixty seconds of hiding outlast the test. The friend's moment changes how fighters look, and
    // its end must give the hero back his faint look and not the full one.
    hero.ConditionSystem().Add(ActorConditionType::Stealth, &hero, 1, ConditionKeepType::OnTime, 60000, -1);
    ASSERT_TRUE(hasHisMoment());
    ActorManager::Instance().EndFocusTime(friendly);
    EXPECT_EQ(Do("sleep 1"), "");
    ASSERT_TRUE(hero.ConditionSystem().Has(ActorConditionType::Stealth));
    EXPECT_LT(hero.Object().Get<Figure>()->look.tint.a, 0.5f) << "he still hides himself, and the player sees that";

    ASSERT_TRUE(hasHisMoment());
    EXPECT_TRUE(FocusCamera::Instance().Eye());
    // The entrance begins in the middle of the focus time, and the moment ends and a target is
    // added while it runs. These are the orders in which the layers could be put back wrongly.
    CameraController::Instance()->StartCameraAnimation(hero, CameraAnimationType::Boss, &app.GetWorld().Create("Eye"), 30, false);
    ActorManager::Instance().EndFocusTime(friendly);
    ActorManager::Instance().AddFocusTimeTarget(hero, friendly);
    CameraController::Instance()->StopCameraAnimation(nullptr);
    EXPECT_EQ(friendly.Object().Layer(), LayerActor) << "who was struck in an entrance doesn't stand in the light for good";
    EXPECT_EQ(Do("sleep 1"), "");
    EXPECT_FALSE(FocusCamera::Instance().Eye()) << "who felled the last one before a boss leaves no night behind";
    // Props are looked at one by one, since being hidden for an entrance would have moved them to
    // another layer.
    for (const auto& thing : ActorManager::Instance().Actors())
        if (thing && thing->ActorType == ActorType::Prop)
            EXPECT_EQ(thing->Object().Layer(), LayerProp) << "fighters alone go out of sight for an entrance";
}

TEST_F(BattleRoadTest, TheSwordLeadsToWhomeverOneSees) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    IActor& hero = *PlayerController::Instance().ControlActor();
    // Nobody is locked on and nobody is in reach, so a lock can only come from what the picture
    // shows.
    ASSERT_FALSE(hero.AISystem().GetLockOnTarget());
    ASSERT_FALSE(ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), hero.ActionSystem().DefaultAttackRange()));
    // Counts on a foe within 100 of the hero; the result is used without asking.
    const auto foe = [&hero] { return ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), 100)->Position(); };
    // Clears the old lock and all commands, waits until he stands still and may strike, turns the
    // camera to the chosen place, presses the sword once and tells whether somebody got locked on.
    const auto leads = [&](float lookedAt) {  // 0: at himself, 1: at the nearest foe
        hero.AISystem().SetLockOnTarget(nullptr);
        hero.ControlSystem().DeleteAllCommand();
        Frames(2);  // what he was told last begins
        FramesUntil([&hero] {
            const AnimationStateType blow = hero.ActionSystem().NextDefaultAttackState();
            return !hero.ActionSystem().IsMoving() && hero.ActionSystem().CanExecute(blow, false);
        });
        // A share of the way between the two: with 0.5 and a foe 8 away the camera would look at
        // the point 4 from the hero, from 9 above and 9 behind.
        const Vec3 place = Lerp(hero.Position(), foe(), lookedAt);
        CameraController::Instance()->Place(place + Vec3{0, 9, 9}, place);
        PlayerController::Instance().PressDefaultAttack();
        PlayerController::Instance().ReleaseDefaultAttack();
        return hero.AISystem().GetLockOnTarget() != nullptr;
    };
    EXPECT_TRUE(leads(0));

    constexpr float FarAway = 16;
    // Puts him on the other side of the foe, 16 away: with the foe at the origin and the hero at x
    // = 5 he comes to x = -16.
    hero.SetPosition(foe() - Normalized(hero.Position() - foe()) * FarAway);
    EXPECT_FALSE(leads(-1));
    // Tried again from frame to frame, because the fighters move and a single press may meet an
    // unlucky moment.
    EXPECT_TRUE(FramesUntil([&leads] { return leads(1); })) << "the picture is with others, and he sees whom they fight";
}

/// His friends fight far away, but a newcomer looks for the hero who is his.
TEST_F(BattleRoadTest, WhoeverIsLedStaysInThePicture) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    GoToYard();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    IActor& hero = *PlayerController::Instance().ControlActor();
    const Vec3 foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), 100)->Position();
    constexpr float Aside = 13;
    // On the far side of the foe and 13 from him, away from where he and his friends stood before.
    hero.SetPosition(foe - Normalized(hero.Position() - foe) * Aside);
    Frames(40);  // the picture follows
    constexpr float Newcomer = 7, Frame = 0.05f;
    // Seven seconds in steps of 0.05, about 140 frames, and the place is checked after each, so a
    // short jump out of the picture is found as well. A dead hero ends the watch early.
    for (float passed = 0; passed < Newcomer && !hero.IsDead(); passed += Frame) {
        app.Frame(Frame);
        // The place in the picture as shares of its width and height. A margin of a tenth is kept,
        // with a little less at one end of the height.
        const Vec2 seen = CameraController::Instance()->Eye().FromWorld(hero.Position());
        ASSERT_TRUE(seen.x > 0.1f && seen.x < 0.9f && seen.y > 0.1f && seen.y < 0.95f) << passed << " " << seen.x << " " << seen.y;
    }
}

/// Somebody who reads what is said, goes ahead and strikes who is near.
class TaleTest : public BattleRoadTest {
protected:
    ~TaleTest() override { DamageTextSkinTable::Forget(); }  // blows have asked an empty one
    // The tutorial is started from the camp, so leaving it has somewhere to lead back to.
    void BeginTale() {
        GoToCampAsNewGuest();
        IntroTutorial::StartTutorial();
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
    }
    // One decision for one frame. While the player isn't active nothing is done, as in a speech or
    // an entrance.
    static void WalkAndStrike() {
        const PlayerController& player = PlayerController::Instance();
        IActor* hero = player.IsActive() ? player.ControlActor() : nullptr;
        if (!hero) return;
        const IActor* enemy = hero->AISystem().GetNearestTarget(hero->Position());
        // With no enemy in sight he goes to a fixed spot near the middle, which keeps him moving
        // until somebody comes.
        const Vec3 ahead = enemy ? enemy->Position() : Vec3{0.4f, 0, 0.4f};
        // The enemy's radius counts towards the reach, and 0.2 is held back so that he strikes
        // from slightly within it. A walk that is already ordered isn't ordered again.
        if (enemy && Length(ahead - hero->Position()) < hero->ActionSystem().DefaultAttackRange() + enemy->Radius() - 0.2f)
            PlayerController::Instance().ReleaseDefaultAttack();
        else if (!hero->ControlSystem().HasMoveCommand()) hero->ControlSystem().CommandMoveTo(ahead);
    }
    // Asks done before each frame, so a condition that already holds costs no time. A speech is
    // clicked away first, and without one he walks and strikes. False means that the patience ran
    // out.
    template <class Done>
    bool PlayUntil(const Done& done) {
        constexpr int Patience = 3000;  // frames: five minutes of the game's time
        for (int i = 0; i < Patience; ++i) {
            if (done()) return true;
            if (Speech* speech = SpeechManager::Instance().CurSpeech()) speech->OnClick();
            else WalkAndStrike();
            app.Frame(0.1f);
        }
        return false;
    }
    // Sets every enemy to a share of his full health, whatever he had before. With 1 it heals
    // them.
    static void WeakenFoes(float left) {
        const IActor* hero = PlayerController::Instance().ControlActor();
        for (const auto& actor : ActorManager::Instance().Actors())
            if (hero && actor && actor->IsEnemyOf(*hero)) actor->SetCurHp(actor->MaxHp() * left);
    }
};

TEST_F(TaleTest, WhoWalksAndStrikesComesToTheNextLesson) {
    BeginTale();
    ASSERT_FALSE(HasFailure());
    std::vector<IntroTutorialType> lessons;
    using enum IntroTutorialType;
    PlayUntil([&] {
        const IntroTutorialType lesson = IntroTutorial::Instance().CurType();
        // Noted only when it changes, so the list has each lesson in its order and not one entry
        // for every frame.
        if (lessons.empty() || lessons.back() != lesson) lessons.push_back(lesson);
        return lesson == Battle;
    });
    EXPECT_EQ(lessons, (std::vector{Move, Attack, Battle}));
    IActor& hero = *PlayerController::Instance().ControlActor();
    hero.SetCurHp(0);
    EXPECT_GT(hero.CurHp(), 0) << "the tale needs him on his feet";
}

TEST_F(TaleTest, TheSwordBringsBackWhoeverWasLedPastTheFirstEnemy) {
    BeginTale();
    IntroTutorial::Instance().StartNextTutorial();
    ASSERT_TRUE(PlayUntil([] { return PlayerController::Instance().IsActive(); }));
    IActor& hero = *PlayerController::Instance().ControlActor();
    const Vec3 enemy = hero.AISystem().GetNearestTarget(hero.Position())->Position();
    // Twice as far behind the enemy as he stood before him: with the hero at 0 and the enemy at 10
    // he comes to 30.
    hero.SetPosition(enemy + (enemy - hero.Position()) * 2);
    // Thirty seconds at most, with the sword every half second. No walking is ordered, so he has
    // to be brought back by the strokes alone.
    for (int i = 0; i < 300 && IntroTutorial::Instance().CurType() == IntroTutorialType::Attack; ++i) {
        if (i % 5 == 0 && PlayerController::Instance().IsActive()) PlayerController::Instance().ReleaseDefaultAttack();
        app.Frame(0.1f);
    }
    EXPECT_EQ(IntroTutorial::Instance().CurType(), IntroTutorialType::Battle);
}

TEST_F(TaleTest, EveryLessonCanBeLeft) {
    // Lesson n is reached by going on n times. The first round begins as a new guest, the later
    // ones from the camp the round before came back to.
    for (int lesson = 0; lesson < 4; ++lesson) {
        if (lesson == 0) BeginTale();
        else IntroTutorial::StartTutorial();
        // In the first round his own way of steering is the one the tale teaches. Joystick is set
        // at the end of a round, so from the second on the two differ and a mix-up would show.
        const PlayerControllerType own = lesson == 0 ? PlayerControllerType::Drag : PlayerControllerType::Joystick;
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); })) << lesson;
        EXPECT_EQ(Session::Instance().TeamSaveData()->HasHeardTale(), lesson > 0) << "if the line were cut now, it would be offered again";
        EXPECT_EQ(GameOptionManager::Instance().PlayerControllerType(), PlayerControllerType::Drag) << "the tale teaches one way";
        // The tale's way is used but not saved: the option in use says Drag while the saved one is
        // still his own.
        EXPECT_EQ(Session::Instance().TeamSaveData()->PlayerControllerType(), own) << "were the game closed now, his own would be lost";
        for (int i = 0; i < lesson; ++i) IntroTutorial::Instance().StartNextTutorial();
        // The time is stopped by hand and then two seconds of frames pass. Leaving has to set it
        // running again, although no lesson gets to do so.
        TimeController::Instance().SetTimeScale(TimeLayerType::Action, 0);  // as in the middle of an instruction
        for (int i = 0; i < 20; ++i) app.Frame(0.1f);
        ViewLoader::Instance().BackToPrev();
        EXPECT_EQ(Do("wait \"Leave Kew\"\n tap Yes"), "") << lesson;
        EXPECT_TRUE(IsInCamp()) << lesson;
        EXPECT_EQ(GameOptionManager::Instance().PlayerControllerType(), own) << lesson;
        GameOptionManager::Instance().SetPlayerControllerType(PlayerControllerType::Joystick);
        EXPECT_EQ(TimeController::Instance().GetTimeScale(TimeLayerType::Action), 1) << lesson;
        EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked(); })) << lesson;
    }
}

TEST_F(TaleTest, WhoIsCalledAwayWhileHeIsAskedWhetherToLeaveStays) {
    BeginTale();
    EXPECT_EQ(Do("key escape\n wait \"Leave Kew\""), "");
    InputEvent away;
    away.kind = InputEvent::Kind::Background;
    app.Handle(away);
    // Being sent away closes the question, and closing must not count as a yes: the battle is
    // still there, and the key asks again.
    EXPECT_TRUE(FramesUntil([] { return UIPopupBase::Popups().empty(); }));
    EXPECT_TRUE(Shows(ViewType::BattleView));
    EXPECT_EQ(Do("sleep 0.5  # not out of habit\n key escape\n wait \"Leave Kew\""), "");
}

TEST_F(TaleTest, NoMarksOfBoonsAreSeenBetweenAFightAndWhoComesNext) {
    BeginTale();
    // Twice on from Move leads past Attack to Battle.
    for (int i = 0; i < 2; ++i) IntroTutorial::Instance().StartNextTutorial();
    ASSERT_EQ(IntroTutorial::Instance().CurType(), IntroTutorialType::Battle);
    EXPECT_TRUE(EffectSystem::ShowBuffDebuffMark());
    ASSERT_TRUE(PlayUntil([] {
        // Called with every question, so foes who come in later are weakened before the next
        // frame, too.
        WeakenFoes(0.001f);
        return !EffectSystem::ShowBuffDebuffMark();
    }));
    IntroTutorial::Instance().StartNextTutorial();  // whoever leaves now sees them in his next battle
    EXPECT_TRUE(EffectSystem::ShowBuffDebuffMark());
}

/// It hides the buttons, one of which the lesson wants touched while time stands still.
TEST_F(TaleTest, ALessonLetsAGreatSkillEndFirst) {
    BeginTale();
    // Three times on from the beginning, to the lesson after Battle.
    for (int i = 0; i < 3; ++i) IntroTutorial::Instance().StartNextTutorial();
    ASSERT_EQ(IntroTutorial::Instance().CurType(), IntroTutorialType::Skill);
    ASSERT_TRUE(PlayUntil([&] {
        WeakenFoes(0.001f);
        return UILock::HasAnyExclusiveLock();  // only what is asked for can be touched
    }));
    // Full health again, so that nobody falls to a stray stroke while the button is being looked
    // for.
    WeakenFoes(1);
    // Taps its way over the picture in a grid, 20 rows of 33 points, until the lock opens. So the
    // test doesn't need to know where the button lies.
    for (float y = 0.02f; y < 1 && UILock::HasAnyExclusiveLock(); y += 0.05f)
        for (float x = 0.02f; x < 1 && UILock::HasAnyExclusiveLock(); x += 0.03f) {
            for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
                InputEvent event;
                event.kind = kind;
                event.position = {x, y};
                app.Handle(event);
            }
            app.Frame(0.02f);
        }
    ASSERT_FALSE(UILock::HasAnyExclusiveLock());

    // Hides the buttons as a great skill would. The flag is counted, so it has to be lowered again
    // as often as it was raised.
    BattleViewController::IncFlag(BattleViewController::DisableHudRoot);
    WeakenFoes(0.5f);
    for (int i = 0; i < 50; ++i) app.Frame(0.1f);
    // Five seconds have passed and the lesson hasn't stopped the time. With the buttons hidden
    // nobody could touch the one it asks for, and the game would stand still.
    EXPECT_GT(TimeController::Instance().GetTimeScale(TimeLayerType::Action), 0);
    BattleViewController::DecFlag(BattleViewController::DisableHudRoot);
    // With the buttons back, the lesson comes after all and stops the time: it was put off and not
    // dropped.
    EXPECT_TRUE(PlayUntil([] { return TimeController::Instance().GetTimeScale(TimeLayerType::Action) == 0; }));
}

}  // namespace game
