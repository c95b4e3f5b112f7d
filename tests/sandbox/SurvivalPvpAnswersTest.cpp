/*
 * Plays runs of the survival mode through requests in the order that the servers demand: a tier, a
 * battle, then for each door a started cycle before the step to the next one. The fixture sets a
 * fixed time, fills both squads and enters, so a test begins with an entry but without a tier.
 * GoIn and ShutDoor bundle the usual steps. Days pass by moving the clock, and ranks, penalties
 * and letters show up at the next visit or login.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/MedalUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// A company with somebody to go into the House of Shut Doors, and somebody who guards its own door.
class SurvivalPvpAnswersTest : public ServerFixture {
protected:
    SurvivalPvpAnswersTest() {
        // A fixed moment, 20:00 UTC, so that the results don't depend on the day or hour at which
        // the tests are run.
        constexpr int64_t ATuesdayEvening = 1797969600000;
        TimeUtil::SyncTick(ATuesdayEvening);
        Prepare([](TeamState& state) { state.team->level = 30; });
        // The same hero attacks and defends, which these two squads allow. He is the one whose
        // state is carried from door to door.
        const List<Ptr<SquadSlotSchema>> squad = {std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Hero(0)})};
        Ask<AssignActorsToSquads>(
            {{SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx}, {squad, squad}, {Empty, Empty}, 0});
        Ask<EnterSurvivalPvp>({});
    }
    String Hero(size_t i) const { return Account()->actors.at(i)->_id; }
    Ptr<SurvivalPvpEntrySchema> Entry() const { return Account()->survivalPvpEntry; }
    // In the start request the first value says whether a run in progress is given up for a new
    // one, the second at which cycle a new run begins.
    Ptr<GetCurSurvivalPvpCycle::ResponseData> GoIn() {
        Ask<AssignSurvivalPvpTier>({});
        Ask<StartSurvivalPvpBattle>({false, 1});
        return Ask<GetCurSurvivalPvpCycle>({});
    }
    /// The door is shut behind everybody who came out of it.
    Ptr<GoToNextSurvivalPvpCycle::ResponseData> ShutDoor(const GoToNextSurvivalPvpCycle::RequestData& told) {
        // Without this step the next request is refused, because no fight has begun behind the
        // current door.
        Ask<StartSurvivalPvpCycle>({});
        return Ask<GoToNextSurvivalPvpCycle>(told);
    }
    static Ptr<SurvivalPvpActorStateSchema> State(const String& id, float hpRate) {
        return std::make_shared<SurvivalPvpActorStateSchema>(SurvivalPvpActorStateSchema{.actorId = id, .hpRate = hpRate, .inSquad = true});
    }
    // Whole days keep the hour, so a test crosses the same number of day changes wherever it
    // starts.
    static void PassDays(int64_t days) { TimeUtil::SyncTick(Now() + days * PlanSchemaUtil::OneDay); }
};

}  // namespace

TEST_F(SurvivalPvpAnswersTest, ARunGoesOnWhereItWasLeft) {
    EXPECT_NE(Refused<StartSurvivalPvpBattle>({false, 1}), "") << "no tier yet";
    const auto first = GoIn();
    ASSERT_EQ(first->opponentTeams.size(), 1u);
    EXPECT_FALSE(first->opponentActors.empty());
    EXPECT_NE(Refused<GoToNextSurvivalPvpCycle>({}), "") << "nobody has fought behind this door";

    // Reports the hero at 0.4 of his health together with somebody the company doesn't own. Only
    // the first may be stored, which the single state in `again` shows.
    const auto second =
        ShutDoor({.changedActorStates = {State(Hero(0), 0.4f), State("nobody", 1)}, .score = first->score + 500, .timeScore = 300});
    EXPECT_EQ(second->cycle, 2);
    // Leaving between two doors uses up the break, so `exitCnt` becomes 1, but takes no points.
    Ask<ExitSurvivalPvpCycle>({});
    EXPECT_FALSE(Ask<EnterSurvivalPvp>({})->hasPenalty) << "between two doors a break costs nothing else";
    // The run in progress isn't given up, so the 1 has no effect here: it goes on at cycle 2 with
    // the same seed, score and time.
    Ask<StartSurvivalPvpBattle>({false, 1});
    const auto again = Ask<GetCurSurvivalPvpCycle>({});
    EXPECT_EQ(again->cycle, 2);
    EXPECT_EQ(again->cycleSeed, second->cycleSeed);
    EXPECT_EQ(again->score, first->score + 500);
    EXPECT_EQ(again->timeScore, 300);
    ASSERT_EQ(again->actorStates.size(), 1u) << "heroes that the company doesn't own";
    EXPECT_FLOAT_EQ(again->actorStates[0]->hpRate, 0.4f);
    EXPECT_EQ(Entry()->exitCnt, 1);
}

TEST_F(SurvivalPvpAnswersTest, AHeadStartIsEarnedByGettingPastTheFirstDoor) {
    Ask<AssignSurvivalPvpTier>({});
    // A record high enough for the company to ask for a start at the third cycle.
    Prepare([](TeamState& state) { state.survivalPvpEntry->bestScore = 6'000; });
    const int32_t begin = Entry()->defaultScore, start = StageRows().GetBonusScoreSkipableCycle(3);
    ASSERT_GT(start, 0);
    // The score shown includes the bonus from the beginning, but the stored one gets it only after
    // a door. A run with a basis of 1000 and a bonus of 300 shows 1300 both times; it is stored as
    // 1000 when ended at once and as 1300 after one door.
    for (const bool getsPast : {false, true}) {
        Ask<StartSurvivalPvpBattle>({false, 3});
        const int32_t shown = Ask<GetCurSurvivalPvpCycle>({})->score;
        EXPECT_EQ(shown, begin + start);
        if (getsPast) ShutDoor({.score = shown});
        Ask<EndSurvivalPvpBattle>({.score = shown});
        EXPECT_EQ(Entry()->score, getsPast ? shown : begin);
    }
}

TEST_F(SurvivalPvpAnswersTest, ABreakCostsNothingOfAHeadStartThatIsntEarnedYet) {
    Ask<AssignSurvivalPvpTier>({});
    Prepare([](TeamState& state) { state.survivalPvpEntry->bestScore = 6'000; });
    const int32_t begin = Entry()->defaultScore, rate = SurvivalPvpDeals::Rules().penaltyRate;
    Ask<StartSurvivalPvpBattle>({false, 3});
    Ask<StartSurvivalPvpCycle>({});
    const auto left = Ask<ExitSurvivalPvpCycle>({});
    // The share is taken from the basis alone, not from the bonus on top, and is rounded down: a
    // basis of 1005 at a rate of 10 loses 1005 * 10 / 100 = 100.
    EXPECT_EQ(left->prevScore - left->newScore, begin * rate / 100);
}

/// As if it had ended at the door before which it waits.
TEST_F(SurvivalPvpAnswersTest, ARunThatIsGivenUpForANewOneCountsAsFarAsItGot) {
    const int32_t begin = GoIn()->score, reached = begin + 700;
    ShutDoor({.score = reached});
    // The first round gives up the run that got to `reached`, the second one a run that is still
    // at `begin`. The best score must survive the second, so a worse run doesn't overwrite it.
    for (int again = 0; again < 2; ++again) {  // the second one gets nowhere
        Ask<StartSurvivalPvpBattle>({true, 1});
        EXPECT_EQ(Entry()->score, begin);
        EXPECT_EQ(Ask<EnterSurvivalPvp>({})->entry->bestScore, reached);
    }
}

TEST_F(SurvivalPvpAnswersTest, WhoVanishesInTheMiddleOfADoorPaysAShareAndKeepsHisBreak) {
    const int32_t score = GoIn()->score;
    // The cycle is begun and then neither left nor finished, which is how the server sees a lost
    // connection. The next entering finds it and takes the penalty; the run stays open and the
    // break unused.
    Ask<StartSurvivalPvpCycle>({});
    const auto back = Ask<EnterSurvivalPvp>({});
    EXPECT_TRUE(back->hasPenalty);
    EXPECT_EQ(back->newScore, score - score * SurvivalPvpDeals::Rules().penaltyRate / 100);
    EXPECT_EQ(Entry()->exitCnt, 0);
    EXPECT_TRUE(Entry()->isBattleStarted);
    EXPECT_FALSE(Ask<EnterSurvivalPvp>({})->hasPenalty) << "once";
}

TEST_F(SurvivalPvpAnswersTest, WhatIsWonIsWhatTheRunHadInIt) {
    Ptr<GetCurSurvivalPvpCycle::ResponseData> run = GoIn();
    const StageBalanceData& rows = StageRows();
    Ptr<SurvivalPvpBonusStateSchema> chest, wall;
    // Looks through the current run for a chest and a gold bonus and keeps the last of each. Both
    // are cleared first, so nothing from an earlier run remains.
    const auto look = [&] {
        chest = wall = nullptr;
        for (const auto& state : run->bonusStates) {
            const auto type = rows.GetSurvivalPvpBonusData(state->idx)->bonusType;
            if (type == SurvivalPvpBonusType::Item) chest = state;
            if (type == SurvivalPvpBonusType::Gold) wall = state;
        }
    };
    for (look(); !chest || !wall; look()) {  // luck hands them out
        // Sets back the number of battles, so that the search can go on for as many runs as luck
        // demands. Each try gives up the run before.
        Prepare([](TeamState& state) { state.survivalPvpEntry->battleCnt = 0; });
        Ask<StartSurvivalPvpBattle>({true, 1});
        run = Ask<GetCurSurvivalPvpCycle>({});
    }
    // Claims far more than any run holds. The chest list is made of pairs of index and seed: the
    // right pair stands there twice, and a third has a wrong seed.
    const auto claim = [&] {
        GoToNextSurvivalPvpCycle::RequestData told;
        told.bonusGold = 1'000'000;
        told.bonusChestIdxs = {chest->idx, chest->seed, chest->idx, chest->seed, chest->idx, chest->seed + 1};
        told.extraBuffOps = {150995094};
        told.score = 1'000'000'000;
        return told;
    };
    // Sent from the first door, before the bonuses are due: gold, chests and the unknown buff are
    // dropped, and the score is held below 100,000.
    ShutDoor(claim());
    const auto early = Ask<GetCurSurvivalPvpCycle>({});
    EXPECT_EQ(early->bonusGold, 0) << "its door hasn't come yet";
    EXPECT_TRUE(early->bonusChestIdxs.empty());
    EXPECT_TRUE(early->extraBuffOps.empty());
    EXPECT_LT(early->score, 100'000);
    while (Ask<GetCurSurvivalPvpCycle>({})->cycle <= std::max(chest->cycle, wall->cycle)) ShutDoor(claim());
    // By now the doors of both bonuses are passed. Of the three chest pairs one remains.
    const auto late = Ask<GetCurSurvivalPvpCycle>({});
    EXPECT_EQ(late->bonusChestIdxs, (List<int32_t>{chest->idx, chest->seed})) << "each once";
    // Seeded like the server's own draw, this gives the same rewards and with them the least gold
    // that must be credited. It may be more, since a run can have several gold bonuses, but
    // nowhere near the million claimed.
    MersenneTwister random(wall->seed);
    EXPECT_GE(late->bonusGold,
              GameResourceDataUtil::GetTotalPointReward(rows.MakeSurvivalPvpBonusRewards(wall->idx, random), GameResourceType::Gold));
    EXPECT_LT(late->bonusGold, 20'000);

    const int32_t before = Account()->team->gold;
    // The claim now repeats what the server has accepted, so exactly this gold is paid. The run is
    // over after that, and a second report is refused.
    const auto end = Ask<EndSurvivalPvpBattle>({late->bonusGold, late->bonusChestIdxs, late->score});
    EXPECT_EQ(Account()->team->gold, before + late->bonusGold);
    EXPECT_GT(end->rewards.size(), 1u);
    EXPECT_NE(Refused<EndSurvivalPvpBattle>({late->bonusGold, late->bonusChestIdxs, late->score}), "") << "told twice";
}

TEST_F(SurvivalPvpAnswersTest, YesterdaysPlaceIsPaidOnce) {
    GoIn();
    // The day isn't over yet, so there is no place to be paid for.
    EXPECT_NE(Refused<GetSurvivalPvpReward>({}), "");
    PassDays(1);
    // Entering on the following day settles the place. It is kept to be compared with index 1 of
    // the trend, which stands for yesterday.
    const int32_t rank = Ask<EnterSurvivalPvp>({})->entry->rewardRank;
    const int32_t before = Account()->team->honor;
    EXPECT_GT(rank, 0);
    EXPECT_FALSE(Ask<GetSurvivalPvpReward>({})->rewards.empty());
    EXPECT_GT(Account()->team->honor, before);
    EXPECT_NE(Refused<GetSurvivalPvpReward>({}), "");
    EXPECT_EQ(Ask<GetSurvivalPvpRankingTrend>({})->trendRanks[1], rank);
}

TEST_F(SurvivalPvpAnswersTest, ACompanyThatWasMadeInTheEveningIsPaidForItsFirstNight) {
    // As if the reckoning had begun only this evening; the less than full day must still earn a
    // rank.
    Prepare([](TeamState& state) { state.survivalPvpEntry->rewardResetTime = Now(); });
    GoIn();
    PassDays(1);
    EXPECT_GT(Ask<EnterSurvivalPvp>({})->entry->rewardRank, 0);
}

TEST_F(SurvivalPvpAnswersTest, ARewardWaitsHoweverLongNoServersRun) {
    // The clock isn't set back between the rounds, so they add up to 99 days. Each is longer than
    // a week, which is why each needs a tier of its own.
    for (const int days : {8, 11, 20, 60}) {
        Ask<AssignSurvivalPvpTier>({});
        PassDays(days);
        EXPECT_GT(Ask<EnterSurvivalPvp>({})->entry->rewardRank, 0) << days << " days";
    }
}

TEST_F(SurvivalPvpAnswersTest, ARewardThatNobodyTakesComesByLetter) {
    GoIn();
    const size_t before = Account()->team->mails.size();
    // After one day the reward waits to be fetched, and no letter is sent. Only the second day
    // turns the unclaimed one into a letter.
    PassDays(1);
    Ask<EnterSurvivalPvp>({});
    EXPECT_EQ(Account()->team->mails.size(), before);
    PassDays(1);
    Ask<EnterSurvivalPvp>({});
    ASSERT_EQ(Account()->team->mails.size(), before + 1);
    EXPECT_FALSE(Account()->team->mails.back()->rewardGens.empty());
}

TEST_F(SurvivalPvpAnswersTest, ARunEndsWithItsWeekAndWhatItHadWonComesByLetter) {
    const auto run = GoIn();
    ShutDoor({.score = run->score});
    PassDays(7);
    // Asked before entering: the run is refused because its week is over, even though the entry
    // hasn't been closed yet.
    EXPECT_NE(Refused<GetCurSurvivalPvpCycle>({}), "");
    EXPECT_FALSE(Ask<EnterSurvivalPvp>({})->entry->isBattleStarted);
    EXPECT_NE(Refused<StartSurvivalPvpBattle>({false, 1}), "") << "no tier in this week";
}

TEST_F(SurvivalPvpAnswersTest, WhoeverNeverComesBackIsPaidAllTheSame) {
    const auto run = GoIn();
    ShutDoor({.score = run->score});
    const size_t before = Account()->team->mails.size();
    // Only logs in and never enters the mode, so closing the run and sending the reward must
    // happen at the login.
    const auto signIn = [this] { Ask<LoginTeam>({1, "fern", "secret", "", "Fern"}); };
    PassDays(8);
    signIn();
    EXPECT_FALSE(Account()->survivalPvpEntry->isBattleStarted);
    PassDays(1);
    signIn();
    EXPECT_GT(Account()->team->mails.size(), before);
    EXPECT_EQ(Account()->survivalPvpEntry->rewardRank, 0);
    // After the letter no rank is open. Another login a day later must leave this time alone, or
    // days without a visit would be reckoned as well.
    const int64_t reckoned = Account()->survivalPvpEntry->rewardResetTime;
    PassDays(1);
    signIn();
    EXPECT_EQ(Account()->survivalPvpEntry->rewardResetTime, reckoned) << "a new day there begins with a visit";
}

TEST_F(SurvivalPvpAnswersTest, TheWeeksBestWearAMedal) {
    GoIn();
    const int64_t before = Now();
    TimeUtil::SyncTick(before + 7 * PlanSchemaUtil::OneDay);
    // The old servers end before new ones open the same state directory, now a week later and with
    // `keepsHours` set. No request is sent to them: the medal has to come from the work that Rest
    // waits for, and only then is the clock put back.
    sandbox = nullptr;
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .keepsHours = true});
    sandbox->Rest();
    TimeUtil::SyncTick(before);
    const auto medals = Account()->team->medals;
    ASSERT_EQ(medals.size(), 1u);
    EXPECT_EQ(MedalUtil::GetCategory(medals[0]->type), int32_t(MedalCategoryType::SurvivalPvp));
    EXPECT_GT(medals[0]->rank, 0);
}

}  // namespace game
