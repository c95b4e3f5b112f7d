/*
 * Tests the lessons that guide new players, from single nodes of their trees to whole lessons
 * played by scripted taps. Do runs a script and returns an empty string if it went through.
 * Lessons are held back by a global switch, which a test lifts when one should begin, either by
 * TryStart or by entering a screen. What follows takes frames to arrive, such as gifts, records
 * and screens, so FramesUntil waits for it.
 */
#include <fstream>
#include <iterator>
#include <map>
#include <set>

#include "account/hero/ThingUse.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "battle/show/speech/Speech.h"
#include "data/AchievementRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/lesson/UIGuide.h"
#include "screens/lesson/UITutorialDialog.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "server/GameClient.h"
#include "tests/startup/RoadFixture.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

// ---- trees ----

/// One step of the node, written as "1" (succeeds), "0" (fails) or "." (goes on).
char StepOf(Tutorial::Action& action) {
    // The status is read after the update, so a node that finishes at once gives its result in its
    // first step.
    action.Update();
    return action.Status() == Tutorial::ActionStatus::Success ? '1' : action.Status() == Tutorial::ActionStatus::Failure ? '0' : '.';
}

struct LessonTreeTest : GameFixture {
    // Ends the session even if an ASSERT leaves the test early, so the next test doesn't meet this
    // team.
    ~LessonTreeTest() override { Session::End(); }
};

TEST_F(LessonTreeTest, NodesThatHoldOthersGoOnAsTheirKindSays) {
    app.Frame(0.1f);
    const Ptr<TeamSchema> team = std::make_shared<TeamSchema>();
    team->level = 5;
    Session::Instance().Init(team);
    // The team has level 5, so asking for 6 fails. The third node needs one second, and the loop
    // below lets two pass before a step: it goes on once and succeeds in the next step.
    const std::string yes = R"({"actionType":"Empty"})", no = R"({"actionType":"Cond","condType":"CurTeamLevel","condVar":"6"})",
                      later = R"({"actionType":"WaitForSeconds","duration":1})";
    // Sequence with "actions" and two nodes becomes
    // {"actionType":"Sequence","actions":[first,second]}, and no nodes give an empty list.
    const auto with = [](const char* type, const char* list, std::initializer_list<std::string> nodes) {
        std::string all;
        for (const std::string& node : nodes) all += (all.empty() ? "" : ",") + node;
        return std::string(R"({"actionType":")") + type + R"(",")" + list + R"(":[)" + all + "]}";
    };
    // A sequence runs through finished nodes within one step: yes, later, no goes on once and then
    // fails. Any doesn't wait for a node that goes on, so no and later fail at once. A branch
    // without the part it chose succeeds. OrElse swallows the failure of its first node and leaves
    // the second alone if the first succeeds, even late.
    const struct {
        std::string node;
        const char* steps;
    } cases[] = {
        {with("Sequence", "actions", {yes, yes, yes}), "1"},
        {with("Sequence", "actions", {no, yes}), "0"},
        {with("Sequence", "actions", {yes, later, no}), ".0"},
        {with("Sequence", "actions", {}), "1"},
        {with("All", "conds", {later, no}), ".0"},
        {with("All", "conds", {yes, yes}), "1"},
        {with("Any", "conds", {no, later}), "0"},
        {with("Any", "conds", {no, yes}), "1"},
        {R"({"actionType":"Branch","cond":)" + yes + R"(,"ifThen":null,"elseThen":)" + no + "}", "1"},
        {R"({"actionType":"Branch","cond":)" + no + R"(,"ifThen":)" + yes + R"(,"elseThen":)" + no + "}", "0"},
        {R"({"actionType":"WaitForSeconds","duration":0})", "1"},
        {R"({"actionType":"OrElse","first":)" + no + "}", "1"},
        {R"({"actionType":"OrElse","first":)" + no + R"(,"otherwise":)" + later + "}", ".1"},
        {R"({"actionType":"OrElse","first":)" + later + R"(,"otherwise":)" + no + "}", ".1"},
    };
    for (const auto& c : cases) {
        const auto action = Tutorial::Action::Create(*Json::Parse(c.node));
        std::string steps;
        // Five steps are the limit, so a node that doesn't end gives "....." and fails the
        // comparison instead of hanging the test.
        do {
            app.Frame(2);
            steps += StepOf(*action);
        } while (steps.back() == '.' && steps.size() < 5);
        EXPECT_EQ(steps, c.steps) << c.node;
    }
    // An unknown node, one without its fields, an empty place in a list and an unknown condition
    // are refused when the tree is built, before anything of the lesson has run.
    for (const char* bad : {R"({"actionType":"Dance"})", R"({"actionType":"Talk"})", R"({"actionType":"Sequence","actions":[null]})",
                            R"({"actionType":"Cond","condType":"Weather","condVar":""})"})
        EXPECT_ANY_THROW(Tutorial::Action::Create(*Json::Parse(bad))) << bad;
}

// ---- what authors write ----

/// Of one kind; empty: the lesson asks for none.
std::set<std::string> AskedBy(const std::string& lesson, const std::string& kind) {
    std::ifstream file("content/lesson/" + lesson + ".json");
    // The file is searched as text, so the kind has to be followed by its condVar with just this
    // spacing. A file that can't be opened gives an empty text, and so an empty set.
    const std::string text{std::istreambuf_iterator<char>(file), {}}, before = "\"" + kind + "\", \"condVar\": \"";
    std::set<std::string> asked;
    for (size_t at = 0; (at = text.find(before, at)) != text.npos;) {
        // Steps behind the match: here the value begins, and from here the next search goes on.
        at += before.size();
        asked.insert(text.substr(at, text.find('"', at) - at));
    }
    return asked;
}

/// Rows are moved when companies grow faster or slower: the first word about a thing moves with it.
TEST(LessonFilesTest, ALessonBeginsWhenWhatItIsAboutOpens) {
    const auto unlocks = Json::Load("content/data/UnlockBalanceData.json"), stages = Json::Load("content/data/StageBalanceData.json");
    ASSERT_TRUE(unlocks && stages);
    const std::map<UnlockId, const char*> lessons = {{UnlockId::ActorAttr, "Tutorial_HeroAttr_1"},
                                                     {UnlockId::ActorAwaken, "Tutorial_HeroAwaken"},
                                                     {UnlockId::Rune, "Guide_Rune"},
                                                     {UnlockId::FlagPvpNormal, "Unlock_Colosseum"},
                                                     {UnlockId::FlagPvpGrand, "Unlock_GrandColosseum"},
                                                     {UnlockId::Raid, "Unlock_Raid"},
                                                     {UnlockId::Guild, "Guide_Guild"},
                                                     {UnlockId::AdventMission, "Unlock_AdventMission"},
                                                     {UnlockId::Inn, "Unlock_Inn_1"},
                                                     {UnlockId::EquipCraft, "Unlock_Craft_1"},
                                                     {UnlockId::Alchemy, "Unlock_Alchemy_1"},
                                                     {UnlockId::Meal, "Unlock_Meal"},
                                                     {UnlockId::SpecialQuest, "Unlock_SpecialQuest"},
                                                     {UnlockId::ManorDefense, "Unlock_ManorDefense"},
                                                     {UnlockId::WorldBoss, "Unlock_WorldBoss"},
                                                     {UnlockId::SurvivalPvp, "Unlock_SurvivalPvp"}};
    // Counts the rows that have a lesson here. Without it an entry whose row has gone from the
    // data would be passed over in silence.
    size_t found = 0;
    for (const Json& row : (*unlocks)["unlockDatas"]) {
        const auto lesson = lessons.find(UnlockId(row["id"].Int()));
        if (lesson == lessons.end()) continue;
        ++found;
        // Whole sets are compared, so a lesson that asks for a second level fails as well as one
        // that asks for none.
        EXPECT_EQ(AskedBy(lesson->second, "CurTeamLevel"), std::set{std::to_string(row["cond"]["reqTeamLevel"].Int())}) << lesson->second;
    }
    EXPECT_EQ(found, lessons.size());

    constexpr const char* missions[] = {"Escort", "Conquest", "Defense", "Solo"};  // as MissionType has them, from 1 on
    for (const Json& mission : (*stages)["missionSetDatas"][0]["missionDatas"]) {
        // The types count from 1 and the array from 0: type 3 is "Defense", and its file is
        // Unlock_Mission_Defense.
        const std::string quest(mission["questName"].Text()), lesson = missions[mission["missionType"].Int() - 1];
        // A mission that no quest opens must have a lesson that asks for no quest either.
        EXPECT_EQ(AskedBy("Unlock_Mission_" + lesson, "IsCompletedQuest"), quest.empty() ? std::set<std::string>() : std::set{quest})
            << lesson;
    }
}

// ---- the first lesson, by real taps ----

class LessonTest : public RoadFixture {
protected:
    LessonTest() { UseBuiltContent(); }
    /// The road has lessons of its own, which a new company would meet first.
    void BeginLesson(bool hasGift = false) {
        // With the time set to now the daily gift counts as fetched. Only the test about a waiting
        // gift leaves the time as it was.
        if (!hasGift) Team().dailyRewardTime = Now();
        TutorialManager::SetSuppressStartTutorial(false);
        // A failure here leaves only this helper and not the test, and the switch stays open. The
        // destructor closes it, so the next test doesn't suffer from it.
        ASSERT_TRUE(TutorialManager::Instance().TryStart(TutorialStartCondType::OnEnterView, "CampView"));
        TutorialManager::SetSuppressStartTutorial(true);
    }
    ~LessonTest() override { TutorialManager::SetSuppressStartTutorial(true); }
    static bool HasReward() { return Team().IsCompletedAchievement(7001); }
    static bool IsFree() {
        // No lesson runs or waits, nothing blocks or locks the screen, and no pointer is left. One
        // of them alone would still keep the player from touching things.
        return !TutorialManager::Instance().HasRunningOrDelayedTutorial() && !UIBlockerManager::IsBlocked() &&
               !UILock::HasAnyExclusiveLock() && !UIGuideManager::CurGuide();
    }
};

// To be done in this order, as each begins where the one before has stopped. Tests that leave the
// lesson early do just the first ones.
constexpr const char* Steps[] = {
    "wait \"There you are\" 200",
    "tap touch\n tap touch\n wait \"What you light\" 20",  // its gift came in passing
    "wait pointer 20",                                     // as soon as the words are written
};

TEST_F(LessonTest, SkippingGivesTheRewardAndLeavesThePlayerFree) {
    GoToCampAsNewGuest();
    BeginLesson();
    ASSERT_EQ(Do(Steps[0]), "");
    // Makes sure that the lesson really held the player, or being free at the end would prove
    // nothing.
    EXPECT_FALSE(IsFree());
    ASSERT_EQ(Do("tap skip\n wait \"From Kew\" 60"), "") << "what he would have been given is told in passing, as in the lesson";
    EXPECT_TRUE(HasReward());
    EXPECT_TRUE(FramesUntil(IsFree));
}

TEST_F(LessonTest, ALostConnectionCostsNothing) {
    GoToCampAsNewGuest();
    BeginLesson();
    ASSERT_EQ(Do(Steps[0]), "");
    // The line is cut after the first words, before the gift has come. After the way home both the
    // gift and the mark that the lesson is done have to be there.
    GameClient::Instance().Disconnect();
    ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
    ASSERT_TRUE(ComesHome());
    ASSERT_EQ(Do("wait \"left these behind\" 20\n sleep 4\n tap Touch\n wait \"Put away\" 20\n tap \"Put away\""), "");
    EXPECT_TRUE(HasReward());
    EXPECT_TRUE(FramesUntil(IsFree));
    EXPECT_TRUE(Team().IsClearedTutorial(int32_t(TutorialId::Tutorial_CampEnter)));
}

TEST_F(LessonTest, EndsWhereItPoints) {
    GoToCampAsNewGuest();
    BeginLesson();
    for (const char* step : Steps) ASSERT_EQ(Do(step), "");
    EXPECT_TRUE(HasReward());
    // Both happen without a frame between them, so the words beside the pointer have to survive
    // even the shortest pause.
    TutorialManager::Instance().PauseCurTutorial();
    TutorialManager::Instance().ResumeCurTutorial();
    EXPECT_EQ(Do("wait \"What you light\" 2"), "") << "a pause took the words from beside the pointer";
    // The script counts the tap as done although nothing comes of it, so the view has to be looked
    // at. The pause gives a wrong change of view time to show.
    ASSERT_EQ(Do("tap Heroes\n sleep 1"), "");
    EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), ViewType::CampView);  // only one thing can be touched
    ASSERT_EQ(Do("tap SetOut"), "");
    EXPECT_TRUE(FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::AdventureView; }));
    EXPECT_TRUE(FramesUntil(IsFree));
}

TEST_F(LessonTest, WhereAGiftWaitsNobodyIsShownTheWayOut) {
    GoToCampAsNewGuest();
    // The third step is left out: no pointer comes here, and one more tap puts the words away.
    // After that Heroes opens, the very button that does nothing while the pointer is up.
    BeginLesson(true);
    ASSERT_EQ(Do(Steps[0]), "");
    ASSERT_EQ(Do(Steps[1]), "");
    EXPECT_EQ(Do("sleep 2\n tap touch\n gone \"What you light\""), "");
    EXPECT_TRUE(FramesUntil(IsFree));
    EXPECT_EQ(Do("tap Heroes"), "");
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::HeroView); }));
}

TEST_F(LessonTest, TwoADayLeadTheHandAndTheOthersAreSaidInPassing) {
    GoToCampAsNewGuest();
    TeamSchema& team = Team();
    team.level = 3;
    TutorialManager& lessons = TutorialManager::Instance();
    // Tries to begin a lesson and says whether it takes the hand. One that does is cleared away,
    // as it would wait for taps. One said in passing is left to end by itself, so the next call
    // meets no other lesson.
    const auto isLed = [&](const char* view) {
        TutorialManager::SetSuppressStartTutorial(false);
        const bool hasBegun = lessons.TryStart(TutorialStartCondType::OnEnterView, view);
        TutorialManager::SetSuppressStartTutorial(true);
        // If nothing has begun there may be no current lesson to ask, so hasBegun is looked at
        // first.
        const bool leads = hasBegun && lessons.CurTutorial()->LeadsHand();
        if (leads) lessons.ClearCurTutorialAndDelayedTutorial();
        EXPECT_TRUE(FramesUntil([] { return !TutorialManager::Instance().HasRunningOrDelayedTutorial(); }));
        return leads;
    };
    EXPECT_TRUE(isLed("HeroView"));
    EXPECT_TRUE(isLed("ForgeView"));
    EXPECT_FALSE(isLed("HeroView")) << "that waits for another day";
    EXPECT_FALSE(isLed("FriendView"));
    // The lesson is already over by now, since isLed waited for that. Its words stay on the
    // screen, and going on takes them away.
    EXPECT_EQ(Do("wait \"A greeting costs you nothing\" 20\n tap SetOut\n gone SetOut"), "") << "nobody has to touch it away";
    EXPECT_TRUE(team.IsCompletedAchievement(7058)) << "what it gives comes all the same";
}

TEST_F(LessonTest, WhoHasFoundTheWayByHimselfIsntLedThere) {
    GoToCampAsNewGuest();
    constexpr int32_t StrengthenedAThing = 10008, Whetstones = 7010;
    // A lesson has to begin on both calls. They differ in whether it takes the hand, not in
    // whether there is one.
    const auto isLed = [] {
        TutorialManager::SetSuppressStartTutorial(false);
        EXPECT_TRUE(TutorialManager::Instance().TryStart(TutorialStartCondType::OnEnterView, "ForgeView"));
        TutorialManager::SetSuppressStartTutorial(true);
        return TutorialManager::Instance().CurTutorial()->LeadsHand();
    };
    Team().level = 3;
    ASSERT_TRUE(isLed());
    TutorialManager::Instance().ClearCurTutorialAndDelayedTutorial();
    // The mark comes some frames after the lesson. Cleared too early, the list would get it
    // afterwards and the lesson couldn't begin a second time.
    ASSERT_TRUE(FramesUntil([] { return !Team().tutorials.empty(); }));
    Team().tutorials.clear();
    const AchievementData& deed = *RowOf::Achievement(StrengthenedAThing);
    const auto done = std::make_shared<AchievementContSchema>();
    done->type = deed.type;
    // Progress is stored in pairs: first the number made of the set's type and the deed's id, then
    // how far it has come. The full target makes the deed done.
    done->achieves = {AchievementContSchemaUtil::MakeHighInt(deed.GetAchievementSetData()->type, deed.aid), deed.GetTargetProgress()};
    Team().achievementConts.push_back(done);
    EXPECT_FALSE(isLed());
    EXPECT_EQ(Do("wait \"Rivetta knows you\" 20\n tap SetOut\n gone SetOut"), "");
    EXPECT_TRUE(FramesUntil([] { return Team().IsCompletedAchievement(Whetstones); })) << "its gift is lost";
}

TEST_F(LessonTest, WhatItGivesIsTakenByEnterLikeAnyGift) {
    GoToCampAsNewGuest();
    Team().level = 3;
    ASSERT_EQ(Do("open ForgeView\n sleep 1"), "");
    TutorialManager::SetSuppressStartTutorial(false);
    ASSERT_TRUE(TutorialManager::Instance().TryStart(TutorialStartCondType::OnEnterView, "ForgeView"));
    TutorialManager::SetSuppressStartTutorial(true);
    // The first two presses turn the talk and the last one puts the gift away. No tap occurs in
    // the whole script, so Enter alone has to be enough.
    EXPECT_EQ(Do("sleep 1\n key enter\n sleep 1\n key enter\n wait \"Put away\" 30\n sleep 2\n key enter\n gone \"Put away\""), "");
}

TEST_F(LessonTest, NobodyIsLedToPutOnWhatIsNoBetter) {
    GoToCampAsNewGuest();
    // Builds the condition anew for each question, so no earlier answer can linger in it. "1,21"
    // names the hero's race and the type of the thing, the same numbers as used below.
    const auto wouldGain = [] {
        return StepOf(*Tutorial::Action::Create(*Json::Parse(R"({"actionType":"Cond","condType":"WouldGain","condVar":"1,21"})"))) == '1';
    };
    EXPECT_FALSE(wouldGain()) << "he has none";
    const Ptr<ItemSchema> sword = std::make_shared<ItemSchema>();
    sword->type = 21;
    sword->rarity = 1;
    Team().items.push_back(sword);
    EXPECT_TRUE(wouldGain());
    // A reference to the place in the team, so that the assignment in the next line puts the
    // dressed hero there. A copy of the pointer would leave the team as it was.
    Ptr<ActorSchema>& dovan = *std::ranges::find(Team().actors, 1, [](const auto& hero) { return hero->race; });
    dovan = TryOn(*dovan, sword.get(), PlaceFor(*dovan, ItemKindType::NormalWeapon, 0), 0);
    EXPECT_FALSE(wouldGain()) << "he wears one like it";
}

TEST_F(LessonTest, WhoWasLedThroughTheMenuComesBackToTheRoadAndNotToTheMenu) {
    GoToRoadAsNewGuest();
    Team().level = 2;
    TutorialManager::SetSuppressStartTutorial(false);
    ASSERT_TRUE(TutorialManager::Instance().TryStart(TutorialStartCondType::OnEnterView, "AdventureView"));
    TutorialManager::SetSuppressStartTutorial(true);
    ASSERT_EQ(Do("learn\n wait \"Turn over\" 20"), "");
    // The way back starts in the middle of what the lesson opened. "Dry Post" shows that the road
    // is there again, and "Where to?" has to be gone, or the menu would still lie over it.
    ViewLoader::Instance().BackTo(ViewType::AdventureView, Unasked());
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); }));
    EXPECT_EQ(Do("sleep 1\n wait \"Dry Post\" 5\n gone \"Where to?\" 1"), "");
}

TEST_F(LessonTest, GivesWayToWhoeverJoins) {
    GoToCampAsNewGuest();
    BeginLesson();
    // The welcome is pushed first and shown by the next call, over a lesson that has already
    // begun. It has to take its tap, and then the lesson must still go through from its first
    // step.
    UIActorRewardPopup::Push(Team().actors[0], nullptr);
    UIActorRewardPopup::ShowAll({});
    EXPECT_EQ(Do("tap \"Welcome\"\n gone \"Welcome\""), "");
    for (const char* step : Steps) ASSERT_EQ(Do(step), "") << "the lesson doesn't go on";
}

TEST_F(LessonTest, BeginsWhenWhoeverComesFromAStallLeavesTheFestivalsWall) {
    GoToCampAsNewGuest();
    BeginLesson();
    UIPopupBase* wall = UIUnifiedEventPopup::Show(nullptr, nullptr);
    // The lesson has to notice the wall and pause before the wall is closed. Its first words are
    // then waited for afterwards, so none of them were lost behind it.
    EXPECT_TRUE(FramesUntil([] { return TutorialManager::Instance().IsPaused(); }));
    wall->Close();
    EXPECT_EQ(Do("wait \"There you are\" 200\n key enter\n key enter\n wait \"What you light\" 20"), "") << "Enter turns the lines, too";
}

TEST_F(LessonTest, WaitsForWhatLiesOverItsGoal) {
    GoToCampAsNewGuest();
    BeginLesson();
    for (const char* step : Steps) ASSERT_EQ(Do(step), "");
    UIMessagePopup::Show(Empty, "Somebody knocks", "Come in", Empty, nullptr);
    // The message is tapped only once the lesson has paused. After that its button must answer,
    // and the pointer must come back to SetOut, which still ends the lesson.
    EXPECT_TRUE(FramesUntil([] { return TutorialManager::Instance().IsPaused(); }));
    EXPECT_EQ(Do("tap \"Come in\"\n gone \"Somebody knocks\""), "") << "the lesson keeps it from being closed";
    EXPECT_EQ(Do("wait pointer 20\n tap SetOut"), "");
    EXPECT_TRUE(FramesUntil(IsFree));
}

TEST_F(LessonTest, LosesNoStepToASlowLine) {
    GoToCampAsNewGuest();
    BeginLesson();
    for (const char* step : Steps) ASSERT_EQ(Do(step), "");
    // Four answers in a row are lost, so the request is under way for a while, with the pointer
    // already up.
    sandbox->Spoil("ChangeTeamDesc", HttpFault::LoseAnswer, 4);
    bool isAnswered = false;
    GameRequest::ChangeTeamDesc::Request({"We light lamps"}, [&](GameResponseType, const auto&) { return isAnswered = true; });
    // The callback writes to a local variable, so the test mustn't go on before it has been
    // called. The pointer has to be back right after that.
    EXPECT_TRUE(FramesUntil([&] { return isAnswered; }));
    EXPECT_EQ(Do("wait pointer 1\n tap SetOut"), "") << "what nobody could touch meanwhile is taught no more";
    EXPECT_TRUE(FramesUntil(IsFree));
}

TEST_F(LessonTest, WhoHasComeForAHeroSeesHimAndNoLesson) {
    GoToCampAsNewGuest();
    // Here the screen itself begins the lesson when it is entered, so the switch has to be open
    // before this is called. Nothing calls TryStart.
    const auto isTaughtOn = [this](const Ptr<HeroViewParam>& page) {
        ViewLoader::Instance().Push(ViewType::HeroView, page);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::HeroView); }));
        return TutorialManager::Instance().HasRunningOrDelayedTutorial();
    };
    const auto page = std::make_shared<HeroViewParam>();
    page->startupActorRaceType = Team().actors.back()->race;
    TutorialManager::SetSuppressStartTutorial(false);
    EXPECT_FALSE(isTaughtOn(page));
    // Closed on the way back, or the camp could begin a lesson of its own and the last check would
    // find that one.
    TutorialManager::SetSuppressStartTutorial(true);
    ViewLoader::Instance().BackTo(ViewType::CampView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
    TutorialManager::SetSuppressStartTutorial(false);
    // The same screen without a hero in mind. A lesson now proves that the first visit put it off
    // and didn't use it up.
    EXPECT_TRUE(isTaughtOn(nullptr)) << "it is lost instead of waiting for the next visit";
}

/// Rivetta's lesson is about what lies on her anvil.
TEST_F(LessonTest, WhoBringsRunesToTheForgeHearsNothingOfHammers) {
    GoToCampAsNewGuest();
    Team().level = 3;
    const auto isTaughtWith = [this](const char* mode) {
        const auto page = std::make_shared<ForgeViewParam>();
        page->startupMode = mode;
        // Open just while the forge comes up, and closed before the way back to the camp.
        TutorialManager::SetSuppressStartTutorial(false);
        ViewLoader::Instance().Push(ViewType::ForgeView, page);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
        TutorialManager::SetSuppressStartTutorial(true);
        const bool isTaught = TutorialManager::Instance().HasRunningOrDelayedTutorial();
        // What has begun is cleared, so it neither hinders the way back nor is found by the next
        // call.
        TutorialManager::Instance().ClearCurTutorialAndDelayedTutorial();
        ViewLoader::Instance().BackTo(ViewType::CampView);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
        return isTaught;
    };
    // The order matters: runes come first, so the second visit can show that the lesson was kept
    // for it.
    EXPECT_FALSE(isTaughtWith("RuneEnchant"));
    EXPECT_TRUE(isTaughtWith("Enchant")) << "it is lost instead of waiting for the next visit";
}

TEST_F(LessonTest, OneOnTheRoadIsEnoughUntilTheNextFight) {
    GoToCampAsNewGuest();
    TeamSchema& team = Team();
    team.level = 2;
    // Counts as already given, so another of the road's lessons begins first. It is also why the
    // wait below asks for more than one entry.
    team.tutorials.push_back(int32_t(TutorialId::Guide_OpenWorld_StageEntry));
    ASSERT_EQ(Do("open AdventureView"), "");
    TutorialManager& lessons = TutorialManager::Instance();
    const auto begins = [&lessons] {
        TutorialManager::SetSuppressStartTutorial(false);
        const bool begun = lessons.TryStart(TutorialStartCondType::OnEnterView, "AdventureView");
        TutorialManager::SetSuppressStartTutorial(true);
        // Whether one begins is the whole question, so it is cleared at once and not played.
        lessons.ClearCurTutorialAndDelayedTutorial();
        return begun;
    };
    EXPECT_TRUE(begins());
    ASSERT_TRUE(FramesUntil([&team] { return team.tutorials.size() > 1; }));
    // Without this the refusal in the next line could simply mean that no lesson was left to give.
    ASSERT_TRUE(lessons.GetStartableTutorial(TutorialStartCondType::OnEnterView, "AdventureView")) << "there is another one to give";
    EXPECT_FALSE(begins());
    // A fight lifts the limit: the same call that was refused before it has to succeed after it.
    ASSERT_EQ(Do("battle 101020 30 1 3 4\n wait BattleView 60"), "");
    EXPECT_TRUE(begins());
}

/// What is taught there must not keep anybody from it.
TEST_F(LessonTest, ANewCompanyIsLedToItsFirstLamp) {
    GoToRoadAsNewGuest();
    // Stays open to the end of the test, and the destructor closes it.
    TutorialManager::SetSuppressStartTutorial(false);
    ASSERT_TRUE(TutorialManager::Instance().TryStart(TutorialStartCondType::OnEnterView, "AdventureView"));
    // The pointer has to show before the lamp is tapped, and that tap has to count although the
    // lesson holds the screen.
    EXPECT_EQ(Do("wait \"Tap the lantern up there\" 60\n wait pointer 20\n tap \"Dry Post\""), "");
    EXPECT_TRUE(FramesUntil(IsFree));
}

/// A scene, or somebody who talks.
TEST_F(LessonTest, OneThatWaitsGivesWayToWhatMustNotBeDisturbed) {
    GoToRoadAsNewGuest();
    TutorialManager::SetSuppressStartTutorial(false);
    TutorialManager& lessons = TutorialManager::Instance();
    ASSERT_TRUE(lessons.TryStartDelayed(TutorialStartCondType::OnEnterView, "AdventureView", 1, 0));
    // The lesson is waiting and hasn't begun. Without this check its absence after the block would
    // say nothing.
    ASSERT_TRUE(lessons.DelayedTutorial());
    AdventureSyncController::Instance()->OnEnterCustomSyncBlock("scene");
    // No frame has passed, so the block itself must have dropped the waiting lesson.
    EXPECT_FALSE(lessons.DelayedTutorial());
    AdventureSyncController::Instance()->OnLeaveCustomSyncBlock("scene");
}

TEST_F(LessonTest, TheFirstLampsEntryIsExplained) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("open AdventureView\n sleep 1"), "");
    // Opened before the lamp is touched, since the card that comes up begins the lesson.
    TutorialManager::SetSuppressStartTutorial(false);
    EXPECT_EQ(Do("lamp 101\n wait \"Whoever falls\" 20"), "");
    // The next words have to come and "Change squad" has to stay, so the key went to the lesson
    // and not to the card below it.
    EXPECT_EQ(Do("sleep 2\n key escape\n wait \"Every lamp has\" 2\n wait \"Change squad\" 1"), "")
        << "which turns the words, and not the card";
}

/// Each on its screen, first played and then left in its first sentence. Takes two minutes: --gtest_also_run_disabled_tests.
TEST_F(LessonTest, DISABLED_EachCanBeLeftAndPlayedToItsEnd) {
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("road 34"), "") << "what lessons are about has to be open";
    Team().level = 30;
    // Turns a lesson's first start condition into a script that goes where it belongs. A popup's
    // lesson needs the card of a lamp. A view is opened if it is known, can be shown and asks for
    // no parameter. Otherwise the script is empty and the lesson plays in the camp.
    const auto openFor = [](const Json& start) -> std::string {
        const std::string kind(start["condType"].Text()), about(start["condVar"].Text());
        if (kind == "OnShowPopup" || kind == "SpecialCond_RozoSupport") return "open AdventureView\n sleep 1\n lamp 101\n sleep 1\n ";
        int32_t view = 0;
        // The order counts: view holds a real value only after Parse has succeeded, and the tests
        // behind it use it.
        const bool canOpen = kind == "OnEnterView" && EnumTypeOf<ViewType>()->Parse(about, view) &&
                             ViewLoader::Instance().CanShow(ViewType(view)) && !Screens::Of(ViewType(view)).needsParam;
        return canOpen ? "open " + about + "\n sleep 1\n " : "";
    };
    // Clears what the last lesson may have left, since the next one has to start from a bare camp.
    // It gives up if the camp can't be reached.
    const auto goHome = [this] {
        if (!IsIn(ViewType::CampView)) ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
        if (!IsInCamp()) return false;
        UIPopupBase::CloseAllPopup();
        UIQuickMenu::Hide(true);
        *UIAdventureMapContextSwitcher::isOpen = false;  // the road would open it again
        SpeechManager::Instance().Hide();                // what earlier lessons still owed
        return true;
    };
    const LogCapture log;
    const Ptr<const Json> lessons = ContentFiles::ReadJson(TutorialManager::TurorialResourcePath);
    ASSERT_TRUE(lessons);
    for (const Json& lesson : *lessons) {
        const std::string name(lesson["id"].Text());
        for (const bool leaves : {false, true}) {
            ASSERT_TRUE(goHome()) << name;
            EXPECT_EQ(Do(openFor(lesson["startOn"][0])), "") << name;
            const ViewType screen = ViewLoader::Instance().CurrentViewType();
            // The log grows over all lessons. The search below starts at this length, so a
            // complaint counts against the lesson that made it.
            const size_t told = log.Text().size();
            // Leaving waits just long enough for the first sentence to begin, while "learn" plays
            // the lesson through.
            EXPECT_EQ(Do("lesson " + name + (leaves ? "\n sleep 0.3" : "\n learn")), "") << name;
            const bool isTalking = UITutorialDialog::HasInstance() && UITutorialDialog::Instance()->IsShowing();
            if (leaves && isTalking) EXPECT_EQ(Do("tap skip"), "") << name;  // what is said in passing needs no way out
            EXPECT_TRUE(FramesUntil(IsFree)) << name << (leaves ? ", left" : ", played");
            // What leads elsewhere has gone with its screen. There is no bar above these screens.
            const bool isHere = ViewLoader::Instance().CurrentViewType() == screen && name != "Guide_Option";
            EXPECT_TRUE(!isHere || log.Text().find("a lesson points at", told) == std::string::npos) << name << log.Text().substr(told);
        }
    }
}

}  // namespace
}  // namespace game
