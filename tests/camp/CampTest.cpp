/*
 * Drives the camp's screens with short scripts and checks what meets the player there: notices,
 * unfinished battles, the companion's words and the proposed next step. A test prepares files or
 * global hooks, goes to the camp as a new guest or with the workbench team, and then acts through
 * Do, whose empty answer means that the whole script went well. Hooks and records are shared by
 * the whole process, so the fixture sets them up and puts them back around each test.
 */
#include <algorithm>
#include <fstream>
#include <set>

#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/camp/CampView.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/mission/MissionUtil.h"
#include "screens/parts/camp/CompanionNews.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

std::string lookedFor;  // unfinished battles, in turn
bool isArenaSettled = false;

/// In place of what features have to look for.
void LookForNothingElse() {
    using Unfinished = EnterMainViewsUtil::Unfinished;
    // Each of these leaves a word and answers through done. An answer of true ends the search:
    // with the arena settled, the first test sees "flags arena " and no "playing ".
    EnterMainViewsUtil::Resumes(Unfinished::PlayingGame, [](Func<void(bool)> done) {
        lookedFor += "playing ";
        done(false);
    });
    EnterMainViewsUtil::Resumes(Unfinished::ArenaBattle, [](Func<void(bool)> done) {
        lookedFor += "arena ";
        done(isArenaSettled);
    });
    EnterMainViewsUtil::Resumes(Unfinished::FlagPvpBattle, [](Func<void(bool)> done) {
        lookedFor += "flags ";
        done(false);
    });
}

class CampTest : public RoadFixture {
protected:
    CampTest() {
        LookForNothingElse();
        lookedFor.clear();  // others have come to their camps, too
    }
    // The hooks outlive the test, and one of them refers to a local variable of its test body, so
    // none may stay behind.
    ~CampTest() override {
        Tutorials::hasRunningOrDelayed = usual;
        CampView::checkInvitations = nullptr;
        lookedFor.clear();
        isArenaSettled = false;
    }
    // Copied while the fixture is built, before a test can put its own function there.
    const Func<bool()> usual = static_cast<const Func<bool()>&>(Tutorials::hasRunningOrDelayed);
    /// What the companion says; "" while he is silent.
    std::string Said() {
        const GameObject* balloon = app.GetWorld().FindObject("npcSpeechRoot");
        if (!balloon || !balloon->IsActive()) return "";
        // The two labels take turns, and the active one holds the text. Both must exist in the
        // balloon, since the search result is used unchecked.
        for (const char* line : {"labelRozoBasicSpeech", "labelRozoGuideSpeech"})
            if (const GameObject* shown = balloon->FindDeep(line); shown->IsActive()) return std::string(shown->Get<UILabel>()->Text());
        return "";
    }
    void Seconds(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) app.Frame(0.1f);
    }
};

}  // namespace

TEST_F(CampTest, WhatWaitsForThePlayerComesBeforeHimOnceADay) {
    // Of the three notices only "fair" may show: "draft" has state 0, and the endDate of "past" is
    // long over. The file must be written before the camp is entered.
    std::ofstream(home / "state/notices.json")
        << R"([{"_id": "fair", "state": 1, "title": "The fair is here", "msg": "Until the moon sets."},
        {"_id": "draft", "state": 0, "title": "Not yet"}, {"_id": "past", "state": 1, "endDate": 5, "title": "Long ago"}])";
    isArenaSettled = true;
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    EXPECT_EQ(Do("wait \"The fair is here\""), "");
    const auto texts = Driver::VisibleTexts(app.GetWorld());
    // The two counts are added, so a single one of either title fails the check.
    EXPECT_FALSE(std::ranges::count(texts, "Not yet") + std::ranges::count(texts, "Long ago"));
    EXPECT_EQ(lookedFor, "flags arena ") << "what is settled leaves nothing to go on with";

    EXPECT_EQ(Do("tap \"The fair is here\"\n wait \"Until the moon sets.\"\n key escape\n gone \"Until the moon sets.\""), "");
    // The count tells when the camp has asked the server again. Without waiting for it, the
    // missing notice might just not have arrived yet.
    const int asked = sandbox->TimesExecuted("EnterMainViews");
    ViewLoader::Instance().Push(ViewType::NormalMissionView);
    EXPECT_EQ(Do("wait \"Take the Yard\"\n sleep 1\n key escape\n wait SetOut"), "");
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("EnterMainViews") > asked; }));
    Seconds(1);
    const auto later = Driver::VisibleTexts(app.GetWorld());
    EXPECT_FALSE(std::ranges::count(later, "The fair is here")) << "it was read today";
    EXPECT_EQ(lookedFor, "flags arena ") << "only the first arrival looks for them";
}

TEST_F(CampTest, WhoeverKnowsWhatHeHasComeForIsNotInterrupted) {
    std::ofstream(home / "state/notices.json") << R"([{"_id": "fair", "state": 1, "title": "The fair is here"}])";
    GoToCampAsNewGuest();
    // The tap comes before the notice does, and 3 s would be time enough for it to appear.
    ASSERT_EQ(Do("tap 640 200\n sleep 3"), "");
    EXPECT_FALSE(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), "The fair is here"));
    EXPECT_EQ(Do("open HeroView\n sleep 1\n key escape\n wait \"The fair is here\""), "") << "it comes when he looks around";
}

TEST_F(CampTest, TheInnShowsItsDoorsOnceThereIsMoreThanOne) {
    GoToCampAsWorkbench();
    constexpr int32_t OneDoor = 3;
    // Keeps the real level for the second half. The visit to HeroView comes after the change, so
    // the camp is entered anew with the lower level.
    const int32_t all = std::exchange(Team().level, OneDoor);
    EXPECT_EQ(Do("open HeroView\n sleep 1\n key escape\n wait SetOut\n sleep 1\n tap Inn\n wait \"A free place\"\n sleep 1"), "");
    // With one door the tap leads straight into the inn. With several, the choice lies over the
    // camp, which therefore remains the current view.
    EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), ViewType::InnView);
    Team().level = all;
    EXPECT_EQ(Do("key escape\n wait SetOut\n sleep 1\n tap Inn\n wait \"Inn quests\""), "");
    EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), ViewType::CampView);
    // Going back from the doors closes everything; it must not uncover a menu that the player
    // hadn't opened.
    UIQuickMenu::GoBack();
    EXPECT_FALSE(UIQuickMenu::Instance()->Visible()) << "he never opened the menu around those doors";
}

TEST_F(CampTest, WhoeverHasHeardTheWholeStoryIsLedToWhatElseThereIs) {
    constexpr int WholeStory = 999;
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("road " + std::to_string(WholeStory) + "\n open HeroView\n sleep 1\n key escape\n wait SetOut\n sleep 2"), "");
    for (const auto& lamp : Team().adventure->points) lamp->SetRank(1, 0);
    std::set<NextStep::Kind> kinds;
    constexpr int Evenings = 8, Kinds = 5;
    // A value that stands for no step, so the first evening has nothing to be equal to.
    NextStep::Kind before = NextStep::Kind::Count;
    for (int evening = 0; evening < Evenings; ++evening) {
        const NextStep::Kind kind = NextStep::Find().kind;
        // The exchange returns yesterday's kind and stores today's for the next round.
        EXPECT_NE(std::exchange(before, kind), kind) << "each day begins with another one, on evening " << evening;
        kinds.insert(kind);
        TimeUtil::SyncTick(Now() + PlanSchemaUtil::OneDay);
    }
    EXPECT_GE(kinds.size(), size_t(Kinds));
    // Asking uses the words up: the second call, with nothing new in between, has none.
    EXPECT_FALSE(StorySoFar::ask().words.empty()) << "he has been away for days";
    EXPECT_TRUE(StorySoFar::ask().words.empty()) << "and knows it now";

    constexpr int32_t AboveAll = 200;
    for (const auto& hero : Team().actors) hero->level = AboveAll;  // no errand is a fight for them
    ASSERT_EQ(Do("sleep 6"), "");
    const NextStep first = NextStep::Find();
    EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), std::string(first.title.View())), 2)
        << "the way out says where to, and so does the slip";
    ASSERT_EQ(Do("tap SetOut"), "");
    EXPECT_TRUE(FramesUntil([] { return !IsIn(ViewType::CampView); })) << first.title;
    EXPECT_NE(NextStep::Find().kind, first.kind) << "he has been there";

    constexpr size_t LongEvening = 20;
    std::vector<String> named;
    while (named.size() < LongEvening) {
        NextStep step = NextStep::Find();
        named.push_back(step.title);
        // With an empty go, Follow notes the step as taken without leaving the camp, so the next
        // Find has to choose anew.
        step.go = [] {};
        step.Follow();  // and everything is there to be done again
    }
    // The same title may come twice in a row, but not three times.
    for (size_t i = 2; i < named.size(); ++i) EXPECT_FALSE(named[i] == named[i - 1] && named[i] == named[i - 2]) << i << named[i];

    // Names the kind it wants. The second call shows that this is only a wish: once the season's
    // plan has passed its next time, another kind is returned.
    EXPECT_EQ(NextStep::Find(NextStep::Kind::Pieces).kind, NextStep::Kind::Pieces);
    TimeUtil::SyncTick(PlanSchemaUtil::GetBaseTimesOfPlan(ChessRows().seasonPlan.get(), Now()).next + 1);
    EXPECT_NE(NextStep::Find(NextStep::Kind::Pieces).kind, NextStep::Kind::Pieces) << "the new season opens an hour later";
}

TEST_F(CampTest, AHeroWhoLacksOnlyVictoriesForHisAwakeningIsLedToThem) {
    constexpr int WholeStory = 999;
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("road " + std::to_string(WholeStory) + "\n open HeroView\n sleep 1\n key escape\n wait SetOut\n sleep 2"), "");
    // Nobody else may be ready for an awakening, or the step might be about him. The chosen hero
    // is raised again in named.
    for (const auto& other : Team().actors) other->level = 1;
    ActorSchema& hero = *Team().actors.front();
    hero.grade = ActorRows().GetActorMaxGrade();
    // Gives the hero all that his next awakening costs in levels and items, and leaves the temple
    // closed, so that victories are the only thing he lacks.
    const auto named = [&](int32_t awkLevel) {
        hero.awkLevel = awkLevel;
        hero.isTempleOpened = false;
        hero.level = hero.MaxLevel();
        // Runs on a clone, because the call would raise the hero himself and only its list of
        // costs is wanted here.
        for (const auto& cost : ActorGrowth::LevelUpAwakening(*hero.Clone()).costs)
            if (cost->item) {
                const auto things = std::make_shared<ItemSchema>();
                things->type = cost->item->type;
                things->count = cost->item->count;
                Team().items.push_back(things);
            }
        return NextStep::Find(NextStep::Kind::Awakening);
    };
    const NextStep lamp = named(1);
    EXPECT_EQ(lamp.place, "Wins before awakening: 0 of 3");
    ASSERT_EQ(lamp.kind, NextStep::Kind::Awakening);
    lamp.go();
    EXPECT_EQ(Do("wait \"Face them\"\n key escape"), "");
    // The second awakening asks for victories elsewhere: its step leads to a mission's entry and
    // not to a fight at a lamp.
    const NextStep mission = named(2);
    ASSERT_EQ(mission.kind, NextStep::Kind::Awakening);
    mission.go();
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::NormalMissionEntryView); }));
}

TEST_F(CampTest, AGuestIsNamedWhomTheCompanyIsStrongEnoughForAndThenOneWhomItMayJustDare) {
    GoToCampAsWorkbench();
    const MissionSetData& guests = *StageRows().FindMissionSetData(MissionSetType::Advent);
    TeamSchema& team = Team();
    const List<int32_t>& steps = guests.missionDatas[0]->stageIdsByDegree;
    const auto asks = [&](int32_t step) { return RowOf::Stage(steps[size_t(step)])->suggestedBattlePower; };
    // Opens every degree for each guest, so that only strength decides who is named.
    for (const auto& guest : guests.missionDatas) team.GetMission(guest->missionType)->degree = int32_t(steps.size()) - 1;
    const int32_t power = team.CalcSquadBattlePower(MissionUtil::MultiSquadIdx(guests.missionDatas[0]->missionType, 0));
    // Finds the highest step that the company is strong enough for, but stops one before the last,
    // since step fits + 1 is read further down. With 5 steps fits is at most 3.
    int32_t fits = 0;
    while (fits + 2 < int32_t(steps.size()) && asks(fits + 1) <= power) ++fits;
    // If even the first step were too hard, fits would be 0 without being true.
    ASSERT_LE(asks(0), power);

    // Follows the step and reads the advised power from the screen, so the check covers where the
    // step leads and not only what it says.
    const auto named = [&] {
        const NextStep step = NextStep::Find(NextStep::Kind::Guest);
        if (!step.go) return std::string("nobody");
        step.go();
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventMissionView); }));
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld()))
            if (text.ends_with(" advised")) return text;
        return std::string("no step");
    };
    const auto advised = [&](int32_t step) { return std::string(Format("{0:N0} advised", asks(step)).View()); };
    EXPECT_EQ(named(), advised(fits)) << power;
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
    for (const auto& guest : guests.missionDatas) {
        const Ptr<MissionSchema> own = team.GetMission(guest->missionType);
        // Clears first because resize fills only new places and would keep older ranks. One rank
        // for each step up to fits marks all of those as won.
        own->ranks.clear();
        own->ranks.resize(size_t(fits) + 1, 1);
    }
    // A step may be dared from 85 % of its advised power: one that asks for 1000 is named from 850
    // on. If the next is beyond that, the proposal stays where it was.
    EXPECT_EQ(named(), advised(float(asks(fits + 1)) * 0.85f <= float(power) ? fits + 1 : fits)) << "all of those are won: " << power;
}

TEST_F(CampTest, WhoeverHasLostToAGreatBossFindsFewerCandlesUntilHeIsStronger) {
    GoToCampAsWorkbench();
    const WorldBossData& boss = *ArenaRows().GetLastWorldBossData(Now());
    const int32_t dares = WorldBossUtil::DaringDegree(boss);
    // There must be a lower degree to fall back to.
    ASSERT_GT(dares, 1);
    const int32_t game = GameType::Make(GameCategoryType::WorldBoss, boss.season, dares);
    // A defeat is remembered with the power that suffered it. Two heroes are far weaker than the
    // whole company, so their defeat says nothing about it.
    WorldBossUtil::Remember(game, HeroPower::OfBest(2));
    EXPECT_EQ(WorldBossUtil::DaringDegree(boss), dares) << "only two of them went";
    // Now the remembered power equals the present one, which costs one degree. Growing beyond it
    // makes the defeat irrelevant.
    WorldBossUtil::Remember(game, WorldBossUtil::PowerAlone(boss));
    EXPECT_EQ(WorldBossUtil::DaringDegree(boss), dares - 1);
    const auto grow = [](int32_t levels) {
        for (const auto& hero : Team().actors) hero->level += levels;
    };
    grow(5);
    EXPECT_GE(WorldBossUtil::DaringDegree(boss), dares) << "he has grown";
    // Back at the old strength the defeat would count again, but a remembered power of 0 wipes it
    // out.
    grow(-5);
    WorldBossUtil::Remember(game, 0);
    EXPECT_EQ(WorldBossUtil::DaringDegree(boss), dares);
}

TEST_F(CampTest, WhoComesBackHearsWhereTheStoryStandsBeforeAnythingCoversHisCamp) {
    std::ofstream(home / "state/notices.json") << R"([{"_id": "fair", "state": 1, "title": "The fair is here"}])";
    GoToCampAsWorkbench();
    // The 2 s after the greeting give the notice time to show up, if it were to come.
    EXPECT_EQ(Do("wait \"There you are\" 20\n sleep 2"), "");
    EXPECT_FALSE(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), "The fair is here")) << "he has come for the road";
    EXPECT_EQ(Do("tap DailyGift\n tap \"Take\"\n wait \"Put away\"\n tap \"Put away\"\n gone \"Put away\"\n key escape\n gone DailyGift"),
              "")
        << "the day's gift has a button as long as it waits";
}

TEST_F(CampTest, TheCompanionSpeaksWhenNothingElseDoes) {
    int invitations = 0;
    CampView::checkInvitations = [&] { ++invitations; };
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Said() != ""; }));
    EXPECT_GT(invitations, 0);
    const std::string first = Said();

    UIQuickMenu::Show(UIQuickMenu::QuickMenuType::Normal, true);
    // Opening the menu silences him at once, even in the middle of a line.
    Seconds(0.2f);
    EXPECT_EQ(Said(), "");
    invitations = 0;
    Seconds(6);
    EXPECT_EQ(Said(), "") << "he waits until the menu is closed";
    EXPECT_EQ(invitations, 0);
    UIQuickMenu::Hide(true);
    // His wait lies between 4 and 6 s. Had it run on during the 6 s under the menu, he would speak
    // as soon as that closes.
    Seconds(4);
    EXPECT_EQ(Said(), "") << "and then begins to wait anew";
    Seconds(2);
    EXPECT_NE(Said(), "");
    EXPECT_NE(Said(), first) << "the next group has its turn";
    Seconds(10);
    EXPECT_EQ(Said(), "") << "he doesn't talk all the time";

    // Far longer than his usual pause, so only the tutorial can be what keeps him silent.
    Tutorials::hasRunningOrDelayed = [] { return true; };
    Seconds(40);
    EXPECT_EQ(Said(), "");
}

TEST_F(CampTest, PostersWaitUntilThePlayerComesBackFromAPageOfTheCamp) {
    GoToCampAsNewGuest();
    // Reads the view's parameter afresh at each call, as each arrival may change it.
    const auto isBack = [] { return ViewLoader::Instance().GetViewParam<CampViewParam>(ViewType::CampView)->isBackFromPage; };
    EXPECT_FALSE(isBack()) << "he has only just come home";
    EXPECT_EQ(Do("open HeroView\n sleep 1\n key escape\n wait SetOut\n sleep 1"), "");
    EXPECT_TRUE(isBack());
    ViewLoader::Instance().Push(ViewType::AdventureView);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); }));
    // This also ends in the camp after another view, but a return from the road counts as coming
    // home, not as coming back from a page.
    ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
    EXPECT_FALSE(isBack()) << "the road leads home";
}

}  // namespace game
