/*
 * Follows what is earned in seasons, festivals, lists, sales and welcome weeks past their end. The
 * usual path is to write progress straight into the account, move the clock over the end, and let
 * a sign-in, a visit to the main views or a purchase settle what is owed. Rewards that were
 * reached and not taken then come in a letter, which is found by the event it names and compared
 * by sums. Because settling happens only on a request, the tests check on both sides of an end and
 * ask twice to see that nothing is paid again.
 */
#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/Almanac.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/RecordLists.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "engine/text/Format.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// What a company has earned in something that ends, whatever it does on the day after.
class PastEventsTest : public ServerFixture {
protected:
    static constexpr int64_t Day = PlanSchemaUtil::OneDay;

    // The battles open the events, and the visit to the main views gives the account its season
    // pass, lists and weeks, which the tests then change directly.
    PastEventsTest() {
        WinBattles(60);  // all events begin at once
        Ask<EnterMainViews>({});
    }
    // Depends on the clock at the moment of the call: once the clock has passed the end, it gives
    // the season that follows. Keep the row or its type before moving the clock if the old season
    // is still needed.
    const SeasonPassData& Season() const { return *SeasonPassUtil::FindOpenedSeasonPassData(Now()); }
    Ptr<SeasonPassSchema> Pass(int32_t type) const { return FindRecord(Account()->seasonPasses, &SeasonPassSchema::type, type); }
    // Hands the receipt in at once but leaves the letter with the goods unopened.
    void Buy(const String& product) { Ask<BuyCashShopProduct>({Ask<BuyAtStandInStore>({product})->receipt, 0}); }
    void SignIn() { Ask<LoginTeam>({1, "fern", "secret", "", "Fern"}); }
    // Gives the letter that names this event, or null. It looks through all letters even after a
    // match, so each call also makes the test fail if the same event was paid twice.
    Ptr<MailSchema> LetterAbout(const char* event) const {
        const Ptr<TeamState> account = Account();
        Ptr<MailSchema> found;
        for (const auto& letter : account->team->mails) {
            // Double braces stand for single ones in the format, so the text compared is
            // {"event":"..."} with the name filled in. It has to match as a whole.
            if (letter->title != "$EventReward" || letter->msg != Format(R"({{"event":"{0}"}})", event)) continue;
            EXPECT_FALSE(found) << "twice: " << event;
            found = letter;
        }
        return found;
    }
    /// A thing's number or, for money, its kind; and how much of it.
    static std::map<int32_t, int32_t> Count(const List<Ptr<RewardGenData>>& gifts) {
        // Adds up equal kinds, so that order and piling don't matter: two gifts of 100 and one of
        // 200 of the same kind give the same map.
        std::map<int32_t, int32_t> sums;
        for (const auto& gift : gifts)
            if (gift->item) sums[gift->item->itemType] += gift->item->numMin;
            else sums[gift->type] += gift->point->min;
        return sums;
    }
};

TEST_F(PastEventsTest, ASeasonsGiftsThatWaitComeByLetterAlsoThoseThatWerePaidFor) {
    // The row is fetched while this season runs, because the same call gives another season after
    // the end.
    const SeasonPassData& season = Season();
    const int32_t type = season.type;
    Buy(season.cashShopProductId);
    Prepare([&](TeamState& state) {
        // Exactly enough points for rank 20. The pass was bought before, so paid steps are reached
        // as well as free ones.
        FindRecord(state.seasonPasses, &SeasonPassSchema::type, type)->pt = 20 * season.reqPtForRankUp;
        state.team->crystal = 100;
    });
    // Step 0 is taken by hand, which is why the list of what is still owed starts at index 1.
    Ask<GetSeasonPassReward>({type, 0});
    List<Ptr<RewardGenData>> earned = Empty;
    for (size_t i = 1; i < season.rewardDatas.size(); ++i)
        if (season.rewardDatas[i]->reqRank <= 20) earned.push_back(season.rewardDatas[i]->rewardGen);
    const int64_t end = season.plan->endDate;

    // A second before the end nothing may be settled, a second after it the next visit must do it:
    // the letter is there and the pass is gone.
    TimeUtil::SyncTick(end - 1000);
    Ask<EnterMainViews>({});
    EXPECT_TRUE(Pass(type));
    EXPECT_FALSE(LetterAbout(Format("SeasonPassName_{0}", type).c_str())) << "it runs until midnight";
    TimeUtil::SyncTick(end + 1000);
    Ask<EnterMainViews>({});
    const auto letter = LetterAbout(Format("SeasonPassName_{0}", type).c_str());
    ASSERT_TRUE(letter);
    EXPECT_EQ(Count(letter->rewardGens), Count(earned));
    EXPECT_LT(letter->rewardGens.size(), earned.size()) << "piles of one kind are one";
    EXPECT_FALSE(Pass(type));
    SignIn();
    // LetterAbout itself reports a second letter, so this line also proves that the sign-in sent
    // none.
    EXPECT_TRUE(LetterAbout(Format("SeasonPassName_{0}", type).c_str())) << "once";
    Ask<ConfirmMail>({letter->_id});
}

TEST_F(PastEventsTest, WhatAListOwesIsPaidWhenItEnds) {
    const AchievementSetData *festival = nullptr, *daily = nullptr;
    // Picks one running list of each sort from the table: one that counts by the day, and one of
    // another kind of event. If several fit, the last one stays.
    for (const auto& set : AchievementRows().achievementSetDatas) {
        if (set->eventType == int32_t(AchievementSetEventType::None) || set->IsOutOfDate(Account()->team->achievementSets, Now())) continue;
        (set->eventType == int32_t(AchievementSetEventType::Daily) ? daily : festival) = set.get();
    }
    ASSERT_TRUE(festival && daily);
    // Puts one deed at the given progress and returns its rewards. It replaces the whole record of
    // the deed's type, so a second call for a deed of the same type would wipe out the first.
    const auto reach = [this](const AchievementSetData& set, size_t which, int32_t progress) {
        const AchievementData& deed = *set.achievementDatas[which];
        Prepare([&](TeamState& state) {
            const auto cont = std::make_shared<AchievementContSchema>(AchievementContSchema{.teamId = teamId, .type = deed.type});
            // The list holds pairs of id and progress. The id has the set's type above the lowest
            // 24 bits and the deed's number in them: type 3 and number 5 give 3 * 16777216 + 5 =
            // 50331653.
            cont->achieves = {set.type << 24 | deed.aid, progress};
            // The old record goes first, so that the type is in the list only once.
            RemoveRecord(state.achievementConts, &AchievementContSchema::type, deed.type);
            state.achievementConts.push_back(cont);
        });
        return deed.rewardGens;
    };
    const auto name = [](const AchievementSetData& set) { return Format("AchievementSetName_{0}", AchievementSetType(set.type)); };
    const auto owed = reach(*festival, 4, festival->achievementDatas[4]->GetTargetProgress());
    // One short of its goal, this deed must not appear in the letter. Only deed 4 is owed.
    reach(*festival, 6, festival->achievementDatas[6]->GetTargetProgress() - 1);
    Prepare([&](TeamState& state) {
        const auto own = FindRecord(state.dailyAchievementEvents, &DailyAchievementEventSchema::setType, daily->type);
        // Far enough for the second reward, with the first marked as taken, so only the second is
        // owed.
        own->completedCnt = daily->dailyEventRewardDatas[1]->completedCount;
        own->gainedRewards = {daily->dailyEventRewardDatas[0]->completedCount};
    });
    // The two lists end differently: the festival a fixed time after it began for this team, which
    // is taken to be now, the daily list at a fixed date. Both ends are read before the clock
    // moves.
    const int64_t end = Now() + festival->rangeEventExpireTimeAfterStart, seasonEnd = daily->resetPlan->endDate;
    TimeUtil::SyncTick(end - Day);
    SignIn();
    EXPECT_FALSE(LetterAbout(name(*festival).c_str())) << "it outlives its festival";
    // The later of the two ends, so that both lists are over at the same sign-in. The second
    // sign-in is there to catch a letter that is sent twice.
    TimeUtil::SyncTick(std::max(end, seasonEnd) + 1000);
    SignIn();
    SignIn();
    ASSERT_TRUE(LetterAbout(name(*festival).c_str()) && LetterAbout(name(*daily).c_str()));
    EXPECT_EQ(Count(LetterAbout(name(*festival).c_str())->rewardGens), Count(owed));
    EXPECT_EQ(Count(LetterAbout(name(*daily).c_str())->rewardGens), Count({daily->dailyEventRewardDatas[1]->rewardGen}));
}

TEST_F(PastEventsTest, WhatWasForgottenInTheListOfADayIsDoneAllTheSame) {
    const int32_t list = Account()->dailyAchievementEvents.at(0)->setType;
    const AchievementData& deed = *AchievementRows().FindAchievementSetData(AchievementSetType(list))->achievementDatas[0];
    Prepare([&](TeamState& state) {
        const auto cont = std::make_shared<AchievementContSchema>(AchievementContSchema{.teamId = teamId, .type = deed.type});
        // The first deed has reached its goal, but nobody has ticked it off on the list.
        cont->achieves = {list << 24 | deed.aid, deed.GetTargetProgress()};
        RemoveRecord(state.achievementConts, &AchievementContSchema::type, deed.type);
        state.achievementConts.push_back(cont);
    });
    // On the same day the sign-in leaves the count at 0, a day later the forgotten deed is
    // counted, and on the third day it stays at 1 because it must not be counted again.
    for (const int32_t done : {0, 1, 1}) {
        SignIn();
        EXPECT_EQ(Account()->dailyAchievementEvents.at(0)->completedCnt, done);
        TimeUtil::SyncTick(Now() + Day);
    }
}

/// It has climbed the season, had the festival's gifts and ticked off its lists: a year later all of that begins anew.
TEST_F(PastEventsTest, NextYearACompanyGetsWhatANewOneGets) {
    // Writes the state of the company as text, so that two companies, or one company at two times,
    // can be compared in one step and a failure shows the line that differs.
    const auto wall = [this] {  // all that comes each year, and how far the company is there
        const Ptr<TeamState> account = Account();
        std::string seen;
        for (const auto& pass : account->seasonPasses)
            seen += Format("pass {0}: {1} {2} {3}\n", pass->type, pass->pt, pass->isUnlocked, pass->gainedRewardIdxs.size()).c_str();
        for (const auto& own : account->dailyAchievementEvents)
            seen += Format("day's list {0}: {1} {2}\n", own->setType, own->completedCnt, own->gainedRewards.size()).c_str();
        // Weeks that don't come each year are left out, since an old company and a new one may
        // rightly differ in them.
        for (const auto& week : account->spDailyRewards)
            if (Almanac::ComesEachYear(*SpecialDailyRewardRows().FindSpecialDailyRewardData(week->type)->periodPlan))
                seen += Format("week {0}: {1}\n", week->type, week->cnt).c_str();
        for (const auto& set : AchievementRows().achievementSetDatas) {
            if (set->eventType == int32_t(AchievementSetEventType::None) || set->IsOutOfDate(account->team->achievementSets, Now()))
                continue;
            // A deed whose stored value is zero adds nothing to its line, so a missing record and
            // an untouched deed look the same.
            seen += Format("list {0}:", set->type).c_str();
            for (const auto& deed : set->achievementDatas)
                for (const auto& cont : account->achievementConts)
                    if (const int64_t value = cont->FindAchievementById(deed->aid))
                        seen += " " + std::to_string(AchievementContSchemaUtil::GetProgress(value));
            seen += "\n";
        }
        return seen;
    };
    // Two companies go through the year, one that signs in each month and one that stays away,
    // because their old events are settled at different times: bit by bit, or all at the end.
    for (const bool comesInBetween : {true, false}) {
        const String old = teamId = Ask<LoginTeam>({1, comesInBetween ? "often" : "seldom", "secret", "", ""})->team->_id;
        WinBattles(60);
        Ask<EnterMainViews>({});
        // Taken before anything is earned; the state a year later has to equal it.
        const std::string first = wall();
        const int32_t season = Season().type;
        Buy(Season().cashShopProductId);
        Prepare([&](TeamState& state) {
            FindRecord(state.seasonPasses, &SeasonPassSchema::type, season)->pt = 200;
            for (const auto& week : state.spDailyRewards) week->cnt = 7;
            for (const auto& list : state.dailyAchievementEvents) list->completedCnt = 20;
            // Every second entry, from index 1 on, is a progress. The ids between them stay as
            // they are.
            for (const auto& cont : state.achievementConts)
                for (size_t i = 1; i < cont->achieves.size(); i += 2) cont->achieves[i] = AchievementContSchemaUtil::Completed;
        });
        // If the progress above didn't show in the text, the comparisons a year later would prove
        // nothing.
        ASSERT_NE(wall(), first);
        const int64_t now = Now();
        if (comesInBetween)
            for (int month = 1; month < 10; ++month) {
                // Reckoned from the kept start and not from the current time, so the ninth visit
                // is 270 days later and the jump over the year below doesn't add to it.
                TimeUtil::SyncTick(now + month * 30 * Day);
                Ask<LoginTeam>({1, "often", "secret", "", ""});
                Ask<EnterMainViews>({});
            }
        const DateTime today = TimeUtil::GetServerDateTime(now);
        // The distance between the first of this month and the same day next year is 365 or 366
        // days, so the date and the hour stay the same over a leap day: from 10 March 2027 to 10
        // March 2028 it is 366.
        TimeUtil::SyncTick(now + DateTime(today.Year() + 1, today.Month(), 1).WallMs() - DateTime(today.Year(), today.Month(), 1).WallMs());
        Ask<LoginTeam>({1, comesInBetween ? "often" : "seldom", "secret", "", ""});
        Ask<EnterMainViews>({});
        const std::string again = wall();
        EXPECT_TRUE(LetterAbout(Format("SeasonPassName_{0}", season).c_str())) << "what was reached and not taken";

        // Founds a company at the same moment and brings it to the same point, 60 battles and one
        // visit. The old company's text has to be taken before teamId changes.
        teamId = Ask<LoginTeam>({1, comesInBetween ? "new" : "newer", "secret", "", ""})->team->_id;
        WinBattles(60);
        Ask<EnterMainViews>({});
        EXPECT_EQ(again, wall()) << (comesInBetween ? "has come each month" : "has been away all year");
        EXPECT_EQ(again, first);
    }
}

TEST_F(PastEventsTest, WhoeverPlaysOnOverASeasonsMidnightEarnsFromItsFirstBattleOn) {
    constexpr int32_t Feast = 5, Stage = 300050;
    Prepare([](TeamState& state) { state.team->energy = 100; });
    // Past the end, so the call below gives the following season, for which the account has no
    // pass yet.
    TimeUtil::SyncTick(Season().plan->endDate + 1000);
    const int32_t season = Season().type;
    ASSERT_FALSE(Pass(season)) << "he hasn't come home since";
    EndMissionBattle::RequestData won;
    won.battleSeed = Ask<StartMissionBattle>({Feast, Stage})->battleSeed;
    won.stageRank = 1;
    won.actorIds = {Account()->actors[0]->_id};
    won.actorRaces = {Account()->actors[0]->race};
    // No visit to the main views comes in between: the end of the battle itself has to create the
    // pass and put this battle's points on it.
    Ask<EndMissionBattle>(won);
    ASSERT_TRUE(Pass(season));
    EXPECT_GT(Pass(season)->pt, 0) << "for the oil";
}

/// Whoever stays signed in over the year's midnight has last year's pass until he asks for something.
TEST_F(PastEventsTest, APassThatWasJustBoughtStays) {
    const SeasonPassData& season = Season();
    const int32_t type = season.type;
    Prepare([&](TeamState& state) {
        const auto old = FindRecord(state.seasonPasses, &SeasonPassSchema::type, type);
        old->pt = 200;
        old->lastDailyActResetTime = 0;  // nothing that counts was done, or the account is an old one
    });
    SignIn();
    EXPECT_EQ(Pass(type)->pt, 200) << "points that were bought are this year's";
    // The row is held by reference and its dates are read again after the tables have been turned
    // to the new year, so the order matters: reach the end, turn, then go to the new start.
    TimeUtil::SyncTick(season.plan->endDate);
    Almanac::Turn(Now());
    TimeUtil::SyncTick(season.plan->startDate + 1000);
    // Last year's pass with its 200 points is still in the account here. The purchase has to
    // unlock a new one that starts at 0.
    Buy(season.cashShopProductId);
    // The second round looks at the pass after a sign-in, which must not take it for last year's
    // and clear it away.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(Pass(type));
        EXPECT_TRUE(Pass(type)->isUnlocked);
        EXPECT_EQ(Pass(type)->pt, 0);
        SignIn();
    }
}

/// The store has his money, and the servers hear of it when the season or the sale is over.
TEST_F(PastEventsTest, WhatIsPaidForInTheLastMinutesComes) {
    const SeasonPassData& season = Season();
    const int32_t type = season.type;
    const int64_t end = season.plan->endDate;
    const String pass = season.cashShopProductId, name = Format("SeasonPassName_{0}", type);
    // Enough for three ranks. The pass isn't bought yet, so the paid steps among them depend on
    // the receipt.
    Prepare([&](TeamState& state) { FindRecord(state.seasonPasses, &SeasonPassSchema::type, type)->pt = 3 * season.reqPtForRankUp; });
    List<Ptr<RewardGenData>> earned = Empty;
    for (const auto& reward : season.rewardDatas)
        if (reward->reqRank <= 3) earned.push_back(reward->rewardGen);

    TimeUtil::SyncTick(end - 1000);
    // The receipt is given out a second before the end and handed in a second after it.
    const String receipt = Ask<BuyAtStandInStore>({pass})->receipt;
    TimeUtil::SyncTick(end + 1000);
    // Handing it in directly is refused, but the receipt isn't lost: another purchase settles the
    // season, and the paid steps are in its letter.
    EXPECT_NE(Refused<BuyCashShopProduct>({receipt, 0}), "");
    Buy("amber_1");
    ASSERT_TRUE(LetterAbout(name.c_str()));
    EXPECT_EQ(Count(LetterAbout(name.c_str())->rewardGens), Count(earned)) << "also those that are paid for";
    const Ptr<TeamState> account = Account();
    const auto delivery = std::ranges::find_if(account->team->mails, [&pass](const auto& letter) {
        const auto about = CashShopRewardMailData::Of(*letter);
        return about && about->productId == pass;
    });
    ASSERT_NE(delivery, account->team->mails.end()) << "the pass brings Amber, too";
    EXPECT_EQ(Count((*delivery)->rewardGens), Count(ItemRows().FindCashShopProductData(pass.View())->rewardGens));
    // amber_1 counts 10 points, so the pass makes up the other 100.
    EXPECT_EQ(account->cashShopAccumEvent->accumPoint, 110) << "both were bought this month";
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "Shop_NoReceipt") << "next year's costs as much again";

    // The next one is bought by somebody whom it hasn't reached.
    const SeasonPassData& next = Season();
    // Takes all passes away, so that the account knows nothing of the season whose pass it pays
    // for.
    Prepare([](TeamState& state) { state.seasonPasses = Empty; });
    TimeUtil::SyncTick(next.plan->endDate - 1000);
    const int64_t over = next.plan->endDate;
    // The receipt isn't handed in by the player. The sign-in after the end has to use it up, and
    // it must neither stay behind nor give him a pass.
    Ask<BuyAtStandInStore>({next.cashShopProductId});
    TimeUtil::SyncTick(over + 1000);
    SignIn();
    EXPECT_TRUE(sandbox->GetAccounts().Receipts(teamId).empty()) << "it doesn't open next year's";
    EXPECT_FALSE(Pass(next.type));

    // Looks for a product that is sold for a limited time, ends within 400 days and has nothing to
    // do with a season pass, so the test doesn't depend on a certain product name.
    const auto package = std::ranges::find_if(ItemRows().cashShopProductDatas, [](const auto& product) {
        return product->unlockSeasonPassType == 0 && product->beginTime > 0 && product->endTime > Now() &&
               product->endTime < Now() + 400 * Day;
    });
    ASSERT_NE(package, ItemRows().cashShopProductDatas.end());
    const int64_t soldUntil = (*package)->endTime;
    TimeUtil::SyncTick(soldUntil - 1000);
    const String late = Ask<BuyAtStandInStore>({(*package)->productId})->receipt;
    TimeUtil::SyncTick(soldUntil + 1000);
    EXPECT_EQ(Refused<BuyAtStandInStore>({(*package)->productId}), "Shop_NotOnSale");
    // Here the receipt still counts after the sale has ended, unlike the one for a season that is
    // over: what matters is that it was paid for in time.
    EXPECT_FALSE(Ask<BuyCashShopProduct>({late, 0})->newMails.empty());
}

TEST_F(PastEventsTest, TheMonthsThanksForWhatWasBoughtAreKept) {
    Buy("amber_3");
    const auto& thanks = *ItemRows().cashShopAccumEvent;
    // The start of the next period is where the points of this one are settled.
    const int64_t next = PlanSchemaUtil::GetNextTimeRangeOfPlan(thanks.eventResetPlan.get(), Now()).start;
    TimeUtil::SyncTick(next + 1000);
    Buy("amber_1");  // before anything else is asked
    const auto letter = LetterAbout("CashShopAccumEventName_1");
    ASSERT_TRUE(letter);
    // amber_3 made 100 points, enough for the first reward, which wasn't taken. The 10 points of
    // amber_1 already belong to the new month.
    EXPECT_EQ(Count(letter->rewardGens), Count(thanks.rewardUnits[0]->rewardGens));
    EXPECT_EQ(Account()->cashShopAccumEvent->accumPoint, 10) << "a new month";
}

TEST_F(PastEventsTest, GrowthThatWasReachedInTimeIsPaidOnce) {
    // Level 4 reaches the first two steps. The first is taken by request, so the letter may hold
    // only the second.
    Prepare([](TeamState& state) { state.team->level = 4; });
    const auto& steps = SpecialDailyRewardRows().FindSpecialGrowRewardData(0)->growRewardUnits;
    Ask<ReceiveSpecialGrowReward>({0, steps[0]->idx});
    TimeUtil::SyncTick(Now() + 61 * Day);
    SignIn();
    ASSERT_TRUE(LetterAbout("SpecialGrowRewardName_0"));
    EXPECT_EQ(Count(LetterAbout("SpecialGrowRewardName_0")->rewardGens), Count(steps[1]->rewardGens));
    // Growing after the end must not bring another letter; LetterAbout would report a second one.
    Prepare([](TeamState& state) { state.team->level = 20; });
    SignIn();
    EXPECT_TRUE(LetterAbout("SpecialGrowRewardName_0")) << "what it grows from now on is for itself";
}

/// Who is chosen fits in no letter.
TEST_F(PastEventsTest, AHeroThatWasReachedCanBeChosenWheneverOneComesBack) {
    // Reads the account anew at each call, because the start time changes when the event begins
    // again.
    const auto own = [this] { return Account()->jumpingEvents.front(); };
    const JumpingEventData& practice = *JumpingEventRows().FindJumpingEventData(own()->type);
    const int32_t race = practice.equipSetDatas.back()->raceType;
    // Returns the reason for a refusal, or an empty text if the hero was handed over.
    const auto choose = [&](size_t step) {
        return Refused<ReceiveJumpingEventReward>({practice.type, practice.unitDatas[step]->idx, race});
    };
    Prepare([](TeamState& state) { state.team->level = 40; });
    // The event begins again in two ways: for a player who stays signed in, the visit to the main
    // views reports it as new; after a sign-in it is already part of the company, so nothing new
    // is reported.
    for (const bool staysSignedIn : {true, false}) {
        // This is the very tick at which the event runs out, and it already counts as over.
        TimeUtil::SyncTick(own()->startTime + practice.expireTimeAfterStart);
        EXPECT_EQ(choose(0), "Event_NotRunning");
        if (!staysSignedIn) SignIn();
        EXPECT_EQ(Ask<EnterMainViews>({})->newJumpingEvents.size(), staysSignedIn ? 1u : 0u) << "else it came with the company";
        EXPECT_FALSE(practice.IsExpired(own()->startTime, Now()));
    }
    // Once all steps are taken there is nothing left to wait for, so this time the event stays
    // expired after the sign-in.
    for (size_t step = 0; step < practice.unitDatas.size(); ++step) choose(step);
    EXPECT_TRUE(FindRecord(Account()->actors, &ActorSchema::race, race));
    TimeUtil::SyncTick(own()->startTime + practice.expireTimeAfterStart);
    SignIn();
    EXPECT_TRUE(practice.IsExpired(own()->startTime, Now())) << "nobody waits any more";
}

TEST_F(PastEventsTest, WhoeverComesBackIsWelcomedEachTime) {
    // Lets the given days pass, signs in and lists the types of the weeks that began at this
    // sign-in, each with a space behind it. Each call moves the clock.
    const auto weeks = [this](int32_t days) {  // that begin for him when he has been away for so long
        TimeUtil::SyncTick(Now() + days * Day);
        SignIn();
        const Ptr<TeamState> account = Account();
        std::string begun;
        // A week that has just begun carries the time of this sign-in as its start; older ones
        // carry an earlier time.
        for (const auto& week : account->spDailyRewards)
            if (week->startTime == account->team->lastActiveTime) begun += std::to_string(week->type) + " ";
        return begun;
    };
    using enum SpecialDailyRewardType;
    const auto has = [](const std::string& begun, SpecialDailyRewardType type) {
        // The spaces around the number keep a type from being found inside a longer one: 2 is not
        // in " 12 ", but it is in " 12 2 ".
        return (" " + begun).find(" " + std::to_string(int32_t(type)) + " ") != std::string::npos;
    };
    EXPECT_TRUE(has(weeks(12), WellComeBackEvent));
    EXPECT_FALSE(has(weeks(1), WellComeBackEvent));
    EXPECT_TRUE(has(weeks(88), AsiaOpen_WellComeBack));
    // Kept in a variable because two questions are asked about the same return; a second call
    // would let another 35 days pass.
    const std::string third = weeks(35);
    EXPECT_TRUE(has(third, Season2_WellComeBack));
    EXPECT_FALSE(has(third, NewBacknangEvent)) << "a new company's weeks come once";
}

}  // namespace
}  // namespace game
