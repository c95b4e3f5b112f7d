/*
 * Moves the game's clock across hours, midnights and seasons while a page or popup stays open, and
 * checks that it then shows, charges and requests what holds at the new time. Most tests go to a
 * few minutes before the boundary, open something, cross over with GoTo and go on without opening
 * it anew. Take plays written steps and returns an empty text on success, Words reads what is in
 * sight, and the sandbox tells how often a request was executed. The team exists both here and in
 * the sandbox, so some tests change both.
 */
#include <regex>
#include <set>

#include "account/economy/AccountChanges.h"
#include "account/progress/SeasonPassUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIScrollView.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/gallery/PageFaults.h"
#include "screens/inn/InnViewContextCook.h"
#include "screens/raid/ArenaUtil.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

/// Whoever stands on a page and waits sees there what he would find if he came in anew.
class ClocksTest : public PagesFixture {
protected:
    // All times are in milliseconds.
    static constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;

    /// So many days after the one on which tests begin, and waits until the page has seen it.
    void GoTo(int days, int64_t time, int frames = 100) {
        // The clock starts at 10 in the morning, so ten hours are taken off: GoTo(1, Minute) makes
        // 24 h + 1 min - 10 h = 14 h 1 min passed, which is 0:01 on the next day.
        constexpr int64_t Morning = 10 * Hour;
        // The clock is set and not added to, so what earlier steps took doesn't matter and a test
        // may also go back.
        clock.passed = days * Day + time - Morning;
        // Pages notice the time in their frames. Each lasts 100 ms on the clock and 0.1 s for the
        // page, so the usual 100 frames add ten seconds to the time asked for.
        for (int i = 0; i < frames; ++i) {
            clock.passed += 100;
            Frame(0.1f);
            // Requests that a frame has sent are waited for before the next one, so that the page
            // has its answers when GoTo returns.
            WaitWhile([] { return GameClient::Instance().HasAnyRequest(); }, 1e-6f);
            sandbox->Rest();  // games that are fought beside the servers
        }
    }
};

TEST_F(ClocksTest, WhatOpensOrEndsDoesSoForThoseWhoWaitThere) {
    ComeIn();
    ASSERT_EQ(Do("enlist"), "");
    // Days count from 0, which is a Wednesday here.
    constexpr int Saturday = 3, Sunday = 4, EndOfSeason = 25, ExtraStamps = 28;
    // At the given day and time the page must read `says`; after `wait` that must be gone and
    // `then` be there. The first row opens at 11:55 and looks again at 12:01. An empty `then` is
    // found in any text, so the last row checks just that "extra" goes. Rows needn't follow in
    // time: the fourth ends on Monday at 0:01, and the fifth goes back to Sunday noon.
    const struct {
        const char* page;
        int day;
        int64_t time;
        const char* says;
        int64_t wait;
        const char* then;
    } cases[] = {
        {"open AchievementView", 1, 12 * Hour - 5 * Minute, "noon and 2 | 0/1", 6 * Minute,
         "Done: take what it brings | Come by between noon and 2"},
        {"open TournamentView", Saturday, Day - 10 * Minute, "The curtain is down", 11 * Minute, "Sign up"},
        {"open FlagPvpView", Sunday, 5 * Minute, "The stage is being swept", 6 * Minute, "Your lamp for this week"},
        {"open GuildMgrView", Sunday, Day - 10 * Minute, "Points this week | 1", 11 * Minute, "Points this week | 0"},
        {"open FlagPvpView\nsleep 2\ntap \"Light it\"\nsleep 5\nalone", Sunday, 12 * Hour, "Start over, pale]", 61 * Minute, "Start over]"},
        {"open TournamentView", Sunday + 2, 20 * Hour - 5 * Minute, "Winners reach the last 32", 6 * Minute, "Winners reach the last 16"},
        {"open ChessMainView", EndOfSeason + 1, 30 * Minute, "The new season opens at 1 am", 31 * Minute, "Season ends in"},
        {"open PackageShopView", ExtraStamps, Day - 10 * Minute, "extra", 11 * Minute, ""},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.page);
        GoTo(one.day, one.time);
        // The way leads through CampView, so that a page which the row before has used is entered
        // again at this row's time.
        ASSERT_EQ(Take("open CampView\nalone\n" + std::string(one.page) + "\nalone\nsleep 2"), "");
        EXPECT_NE(Words().find(one.says), std::string::npos) << Words();
        // Nothing is opened or tapped from here on, so the page has to change by itself.
        GoTo(one.day, one.time + one.wait);
        EXPECT_EQ(Words().find(one.says), std::string::npos) << Words();
        EXPECT_NE(Words().find(one.then), std::string::npos) << Words();
    }
}

TEST_F(ClocksTest, WhoeverIsThereAtNoonHasComeByAtNoon) {
    ComeIn();
    int day = 0;
    // Each page gets a day of its own, or the noon spent on the first would already count for the
    // second.
    for (const std::string page : {"CampView", "HeroView"}) {
        GoTo(++day, 12 * Hour - 5 * Minute);
        ASSERT_EQ(Take("open CampView\nalone\nopen " + page + "\nalone\nsleep 1"), "");
        GoTo(day, 12 * Hour + Minute);
        // The quests are opened after noon has passed on the other page, so it is that page where
        // being there must have counted.
        ASSERT_EQ(Take("open AchievementView\nalone\nsleep 3"), "");
        EXPECT_NE(Words().find("Done: take what it brings | Come by between noon and 2"), std::string::npos) << page << Words();
    }
}

/// On each page and tab: another day begins, and everybody comes home.
TEST_F(ClocksTest, WhatStaysOpenOffersWhatItWouldAnew) {
    ComeIn();
    ASSERT_EQ(Do("enlist"), "");
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    // Reduces the page to its bracketed texts without numbers and marks: "[Buy | 1,200]" becomes
    // "[Buy | ]". In a set, neither order nor repetition makes a difference.
    const auto offers = [this] {  // whom others meet, what is new and how much there is of it changes by itself
        static const std::regex button(R"(\[[^\[\]]*\])"), changing(R"( \| \((mark|ring-choice)\)|[\d:,]+)");
        std::set<std::string> all;
        // The text needs a name of its own, because the iterators point into it for as long as the
        // loop runs.
        const std::string words = Words();
        for (auto found = std::sregex_iterator(words.begin(), words.end(), button); found != std::sregex_iterator(); ++found)
            if (const std::string text = found->str(); text.find("(face") == text.npos && !text.starts_with("[Touch"))  // a podium
                all.insert(std::regex_replace(text, changing, ""));
        return all;
    };
    int day = 0;
    size_t tabs = 0;
    for (const std::string& name : PopupTrial::Screens()) {
        if (NeverSaysTheSame({name, "open " + name, {}}) || name == "HeroView" || name == "BagView" || name == "GuildJoinView")
            continue;  // they sort anew
        String opened;
        for (int tab = 0;; ++tab) {
            // Both visits use these same steps, so that they differ in nothing but the time. It
            // fails when there is no such tab, and this ends the loop over tabs.
            const auto open = [&] {
                return Take("open CampView\nalone\nsleep 1\nalone\nopen " + name + "\nalone\nsleep 1").empty() &&
                       (tab == 0 || (TurnToTab(tab, opened) && Take("sleep 1").empty()));
            };
            // Each tab takes one night. With day 0 it opens at 23:55, and the raised counter then
            // makes the two calls below mean 0:01 and 0:05 on day 1.
            GoTo(day++, Day - 5 * Minute, 10);
            // The end is reckoned once and kept, so that both copies of the team get the same.
            // 23:55 and 8 minutes make 0:03, which lies between the two looks after midnight. An
            // end of 0 stays as it is.
            const auto comeHome = [end = Now() + 8 * Minute](TeamSchema& team) {
                for (const auto& expedition : team.expeditions)
                    if (expedition->endTime != 0) expedition->endTime = end;
            };
            comeHome(Team());
            // The sandbox keeps a team of its own, and its answers would otherwise bring the old
            // times back.
            sandbox->Change(Team()._id, comeHome);
            if (!open()) break;
            GoTo(day, Minute, 20);
            GoTo(day, 5 * Minute, 20);
            if (UIPopupBase::GetLastPopup()) continue;  // its day is over, and it says so
            // Must be read before the page is opened again, since it is the waiting page that is
            // being tested.
            const auto late = offers();
            ASSERT_TRUE(open());
            EXPECT_EQ(late, offers()) << name << ", tab " << tab + 1;
            ++tabs;
        }
    }
    // Tabs that were skipped or closed by a popup aren't counted, so this shows that enough were
    // really compared.
    EXPECT_GT(tabs, 50u);
}

TEST_F(ClocksTest, WhoeverThinksAboutAKettleFinishesItForWhatItCostsThen) {
    ComeIn();
    ASSERT_EQ(Take("open InnView\nalone\nopen UIAlchemyImmediatePopup\nsleep 1"), "");
    const int32_t amber = Team().crystal;
    // Two hours pass at the open popup, as the day began at 10.
    GoTo(0, 12 * Hour);
    ASSERT_EQ(Take("tap ImmeidateCraft\nsleep 1"), "");
    // Asks that something was paid, not how much.
    EXPECT_LT(Team().crystal, amber);
}

/// Another day brings other quests.
TEST_F(ClocksTest, WhoeverReadsAQuestOfTheInnAtMidnightTakesOnTheNewOne) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    ASSERT_EQ(Take("open InnView\nalone\nopen UISpecialQuestPackPopup 100\nsleep 1"), "");
    // Counted before midnight, so that the rise afterwards can come from this tap alone and not
    // from an earlier step.
    const int asked = sandbox->TimesExecuted("AcceptSpecialQuestPack");
    GoTo(1, 5 * Minute);
    EXPECT_EQ(Take("tap OnAcceptBtnClicked\nsleep 1"), "") << Words();
    EXPECT_GT(sandbox->TimesExecuted("AcceptSpecialQuestPack"), asked);
}

TEST_F(ClocksTest, WhoeverLooksAtAnotherWeekAfterMidnightStillReadsThatHisGiftIsThere) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    // The first day's gift is taken and its popup put away before midnight, which leaves the
    // calendar open with the second day still to come.
    ASSERT_EQ(Take("open UIDailyRewardPopup\nsleep 1\ntap Take\nsleep 1\ntap \"Put away\"\nsleep 1"), "");
    EXPECT_NE(Words().find("Day 2 in "), std::string::npos) << Words();
    GoTo(1, 5 * Minute);
    // Turning to another week and back has the days written again, now with the new date.
    ASSERT_EQ(Take("tap \"Week 2\"\nsleep 1\ntap \"Week 1\"\nsleep 2"), "");
    EXPECT_NE(Words().find("Day 2 is here"), std::string::npos) << Words();
}

TEST_F(ClocksTest, NobodyPaysForABattleThatMidnightHasBrought) {
    ComeIn();
    ASSERT_EQ(Take("mission 3 0\nsleep 1\nalone\ntap OneMore\nsleep 1"), "");
    const int32_t amber = Team().crystal;
    GoTo(1, Minute);
    // The tap itself must succeed. What shows that midnight made the purchase needless is that the
    // purse stays as it was and the popup closes.
    EXPECT_EQ(Take("tap Buy\nsleep 1"), "");
    EXPECT_EQ(Team().crystal, amber);
    EXPECT_FALSE(UIPopupBase::GetLastPopup());
}

TEST_F(ClocksTest, WhoeverSaysYesAfterMidnightTurnsNobodyDownWhoHasJustCome) {
    ComeIn();
    ASSERT_EQ(Do("enlist"), "");
    GoTo(0, Day - 5 * Minute);
    ASSERT_EQ(Take("open FlagPvpView\nsleep 2\ntap \"New rivals\"\nsleep 1"), "");
    GoTo(1, Minute);
    ASSERT_EQ(Take("tap Yes\nsleep 1"), "") << Words();
    // The question was asked about yesterday's rivals, so a late yes must not reach the server as
    // giving up today's.
    EXPECT_EQ(sandbox->TimesExecuted("GiveUpRemainedFlagPvpBattle"), 0);
}

TEST_F(ClocksTest, WhoeverTakesALeaguesRewardAfterMidnightIsntOfferedItAgain) {
    ComeIn();
    ASSERT_EQ(Do("enlist"), "");
    // The reward's popup is opened at 23:55 and its button pressed at 0:01, so taking it falls
    // into another day than the offer.
    GoTo(1, Day - 5 * Minute);
    ASSERT_EQ(Take("open FlagPvpView\nsleep 2\ntap Take\nsleep 1"), "") << Words();
    GoTo(2, Minute);
    ASSERT_EQ(Take("tap TakeReward\nsleep 2\nalone\nsleep 1"), "") << Words();
    EXPECT_EQ(Words().find("[Take]"), std::string::npos) << Words();
}

TEST_F(ClocksTest, WhoeverBuysATicketAfterMidnightHearsThatHeNeedsNone) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    RaidSchema& raid = *Team().GetRaid();
    // The raid is marked as counted today, with the day's free joins reached and no paid ticket.
    // Without the time, the count might pass for that of an earlier day, and there would be no
    // question to ask.
    raid.lastResetTime = Now();
    raid.freeJoinCount = ArenaRows().raidCardCommon->dailyFreeJoinCount;
    raid.paidJoinTicketCount = 0;
    ArenaUtil::BuyPaidRaidJoinTicket();
    ASSERT_EQ(Take("sleep 1"), "");
    ASSERT_TRUE(UIPopupBase::GetLastPopup());
    GoTo(1, Minute);
    ASSERT_EQ(Take("tap Yes\nsleep 1"), "") << Words();
    // The popup's yes is still accepted, but no purchase may follow from it.
    EXPECT_EQ(sandbox->TimesExecuted("BuyPaidRaidJoinTicket"), 0);
}

/// One of them is a cart that comes by chance, and begins its own day then.
TEST_F(ClocksTest, WhicheverCounterOneStandsAtItHasNewGoodsAtMidnight) {
    ComeIn();
    int day = 0;
    for (const std::string counter : {"Honor", "HonorGotcha"}) {
        // The second counter starts at 23:55 on the day that the first one has reached, so each of
        // them crosses a midnight of its own.
        GoTo(day, Day - 5 * Minute, 10);
        ASSERT_EQ(Take("open CampView\nalone\ncounter " + counter + "\nsleep 2"), "");
        const int asked = sandbox->TimesExecuted("RefreshShop");
        GoTo(++day, Minute, 20);
        EXPECT_GT(sandbox->TimesExecuted("RefreshShop"), asked) << counter;
    }
}

TEST_F(ClocksTest, TheKitchenStopsSayingEnoughForTodayWhenTheDayIsOver) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    // Meals with -1 are passed over, because the number made today is set to this maximum below.
    const auto biscuits = std::ranges::find_if(ItemRows().itemCraftDatas, [](const auto& meal) { return meal->maxCraftCount != -1; });
    const int32_t most = (*biscuits)->maxCraftCount;
    // Entered before the popup is shown, with the present time, so that it opens with today's
    // number already reached.
    Team().crafts.push_back(std::make_shared<ItemCraftSchema>(ItemCraftSchema{Team()._id, (*biscuits)->targetItemType, most, Now()}));
    UIFoodCraftPopup::Show(**biscuits, nullptr, -1, nullptr);
    ASSERT_EQ(Take("sleep 1"), "");
    EXPECT_NE(Words().find("Enough for today"), std::string::npos) << Words();
    GoTo(1, Minute);
    EXPECT_EQ(Words().find("Enough for today"), std::string::npos) << Words();
}

TEST_F(ClocksTest, WhatGivesASeasonsPointsGivesThemAgainAtMidnight) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    const Ptr<SeasonPassSchema> pass = Team().FindSeasonPass(SeasonPassUtil::FindSeasonOf(Team(), Now())->type);
    // Three of three, dated today. An older date could have the count begin again before midnight,
    // and the first look would fail.
    pass->missionVictoryActCnt = 3;
    pass->lastDailyActResetTime = Now();
    ASSERT_EQ(Take("open UISeasonPassInfoPopup\nsleep 1"), "");
    EXPECT_NE(Words().find("10 points | 3/3"), std::string::npos) << Words();
    GoTo(1, Minute);
    EXPECT_NE(Words().find("10 points | 0/3"), std::string::npos) << Words();
}

TEST_F(ClocksTest, LettersThatMidnightBringsComeToWhoeverWaitsAtTheBox) {
    ComeIn();
    GoTo(0, Day - 5 * Minute);
    // The letters are emptied on both sides, or the next answer could fill the box again before
    // midnight.
    Team().mails = Empty;
    sandbox->Change(Team()._id, [](TeamSchema& team) { team.mails = Empty; });
    ASSERT_EQ(Take("open UIMailBoxPopup\nsleep 1"), "");
    EXPECT_NE(Words().find("No letters just now"), std::string::npos) << Words();
    GoTo(1, Minute);
    EXPECT_EQ(Words().find("No letters just now"), std::string::npos) << Words();
}

TEST_F(ClocksTest, WhoeverThinksAboutAPurchaseOnSundayNightReadsWhatMondayGives) {
    constexpr int Sunday = 4;
    ComeIn();
    // At 23:55 on Sunday the popup promises 12,000. It stays open, and six minutes later it must
    // say 10,000.
    GoTo(Sunday, Day - 5 * Minute);
    ASSERT_EQ(Take("open CampView\nalone\ncart 2000\nopen UIShopProductPopup 2000 0\nsleep 1"), "");
    EXPECT_NE(Words().find("You get 12,000"), std::string::npos) << Words();
    GoTo(Sunday + 1, Minute);
    EXPECT_NE(Words().find("You get 10,000"), std::string::npos) << Words();
}

TEST_F(ClocksTest, AGuestWhoHasTimeAgainHasHisMark) {
    ComeIn();
    InnRelationSchema& guest = *Team().inn->relations.at(0);
    // Every way to spend time with the first guest is counted as just used, so the mark has no
    // reason to show at first.
    for (const auto& way : InnRows().FindRelationData(guest.race)->interactionDatas) guest.CountInteraction(way->type, Now());
    ASSERT_EQ(Take("open InnView\nalone\nsleep 1\ntap \"Your guests\"\nsleep 1"), "");
    EXPECT_EQ(Words().find("[* Your guests | (mark)"), std::string::npos) << Words();
    // Twelve minutes after the day's start.
    GoTo(0, 10 * Hour + 12 * Minute);  // for a talk; a walk takes longer
    EXPECT_NE(Words().find("[* Your guests | (mark)"), std::string::npos) << Words();
}

TEST_F(ClocksTest, NobodyPaysForAnExchangeThatMidnightHasBrought) {
    ComeIn();
    // The shop is visited once beforehand, because useUp walks through its slots.
    ASSERT_EQ(Take("counter MonthlyShop\nsleep 2"), "");
    GoTo(0, Day - 5 * Minute);
    // Sets each slot to its full number of free exchanges, dated now, so that a further one has to
    // be paid. The time is captured once and is therefore the same in both copies.
    const auto useUp = [now = Now()](TeamSchema& team) {
        for (const auto& shelf : team.monthlyShop->slots) {
            shelf->resetCntByFree = ItemRows().monthlyShopData->FindSlotDataById(shelf->slotId)->maxResetCountByFree;
            shelf->lastResetTime = now;
        }
    };
    useUp(Team());
    sandbox->Change(Team()._id, useUp);
    ASSERT_EQ(Take("open CampView\nsleep 1\ncounter MonthlyShop\nsleep 2\ntap OtherPaid\nsleep 1"), "") << Words();
    const int32_t amber = Team().crystal;
    const int exchanged = sandbox->TimesExecuted("ResetMonthlyShopSlotByFree");
    GoTo(1, Minute);
    // The question was about paying, but after midnight the same yes must lead to the free
    // exchange and leave the purse alone.
    ASSERT_EQ(Take("tap Yes\nsleep 1"), "") << Words();
    EXPECT_EQ(Team().crystal, amber);
    EXPECT_GT(sandbox->TimesExecuted("ResetMonthlyShopSlotByFree"), exchanged);
}

TEST_F(ClocksTest, WhoeverSendsASquadAfterMidnightReadsFirstWhatAllBattlesTake) {
    ComeIn();
    for (const auto& out : Team().expeditions) out->endTime = 0;
    for (const auto& mission : StageRows().FindMissionSetData(MissionSetType::Normal)->missionDatas) {
        const Ptr<MissionSchema> own = Team().GetMission(mission->missionType);
        // One battle is left in each mission today. At midnight the counts begin anew, so sending
        // a squad would then take more than the popup has said.
        own->battleCnt = mission->maxBattleCnt - 1;
        own->battleCntResetTime = Now();
    }
    ASSERT_EQ(Take("open UIExpeditionStartPopup\nsleep 1"), "");
    const std::string before = Words();
    GoTo(1, Minute);
    // The tap mustn't send anybody yet: the popup has to stay and show other words than before
    // midnight.
    EXPECT_EQ(Take("tap SendThem\nsleep 1"), "");
    EXPECT_TRUE(UIPopupBase::GetLastPopup());
    EXPECT_NE(Words(), before);
}

TEST_F(ClocksTest, ShelvesAreOpenToWhoeverBuysMoneyAtThePurse) {
    ComeIn();
    Team().crystal = Team().guildCoin = 0;
    ASSERT_EQ(Take("counter MonthlyShop\nsleep 2"), "");
    EXPECT_NE(Words().find("FirstCostBtnClicked, pale]"), std::string::npos) << Words();
    Team().crystal = 10'000;
    // The purse was changed directly, so the change must be noted for the page to hear of it. One
    // frame is then enough.
    AccountChanges::Note(Team(), AccountPart::Points);
    Frame(0.1f);
    EXPECT_EQ(Words().find("FirstCostBtnClicked, pale]"), std::string::npos) << Words();
}

/// Names of festivals and of what they send make some deeds long.
TEST_F(ClocksTest, WhatAFestivalAsksForIsReadToItsEnd) {
    using EventType = UIUnifiedEventInfoSource::EventType;
    ComeIn();
    constexpr int Year = 365, Shorter = 30;  // than any festival
    std::set<std::pair<EventType, int32_t>> lists;
    // Days 1, 31, 61 and so on: what lasts longer than 30 days can't fall between two of them.
    for (int day = 1; day < Year; day += Shorter) {
        GoTo(day, 12 * Hour, 10);
        for (const auto& event : UnifiedEventKind::Running(Now())) {
            const EventType type = event->eventType;
            const bool isList = type == EventType::SpecialAchievementReward || type == EventType::DailyAchievementEvent;
            // isList is asked first, so that other kinds don't enter the set. A list met again on
            // a later day is passed over.
            if (!isList || !lists.emplace(type, event->subType).second) continue;
            ASSERT_EQ(Take(Format("open CampView\nalone\nopen UIUnifiedEventPopup {0} {1}\nsleep 1", int(type), event->subType)), "");
            // The strips are moved on in fifths, so that each part of a long text comes into sight
            // once.
            for (float at = 0; at <= 1; at += 0.2f) {
                std::vector<UIScrollView*> strips;
                UIPopupBase::GetLastPopup()->Object().GetAllInChildren(strips);
                for (UIScrollView* strip : strips)
                    if (strip->IsActive() && strip->movement == UIScrollView::Movement::Horizontal) strip->SetDragAmount(at, 0);
                Take("sleep 0.3");
                for (const std::string& fault : FaultsInSight()) EXPECT_FALSE(fault.starts_with("cut")) << fault;
            }
            UIPopupBase::ForceDestroyAllPopup();
        }
    }
    constexpr size_t Festivals = 10, Seasons = 4;
    // Ten festivals and four seasons with two lists each make 18. A list that was missed would
    // otherwise go unnoticed.
    EXPECT_EQ(lists.size(), Festivals + Seasons * 2);
}

}  // namespace
}  // namespace game
