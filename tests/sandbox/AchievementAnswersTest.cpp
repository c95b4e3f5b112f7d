/*
 * Plays battles, visits and days against the server and checks how deeds, daily gifts and events
 * are counted and paid. Ask sends a request as the company in teamId, Refused gives the error it
 * ends with, Account reads the state and Prepare changes it, often to move time. Deeds lie in
 * containers by type, each a flat list of pairs: set and id packed into one number, then the
 * progress. What was reached but not taken when its day or hours end is expected in a letter
 * titled $DeedsReward.
 */
#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/Deal.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "core/TimeUtil.h"
#include "data/BattleStatRecords.h"
#include "data/EventRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/AchievementRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "server/requests/MissionRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

class AchievementAnswersTest : public ServerFixture {
protected:
    // A deed without a record gives 0, just like one that stands at nothing, so a 0 doesn't prove
    // that there is a record. A deed that was paid gives Completed in place of its count.
    int32_t Progress(int32_t aid) {
        const Ptr<TeamState> account = Account();
        for (const auto& cont : account->achievementConts)
            if (const int64_t value = cont->FindAchievementById(aid)) return AchievementContSchemaUtil::GetProgress(value);
        return 0;
    }
    // The request and the client's own reckoning both use this list, which is what makes their
    // results comparable.
    static List<Ptr<KillDesc>> Kills() {
        const auto kill = std::make_shared<KillDesc>();
        kill->raceType = 10001;  // of those who are there
        kill->count = 25;
        return {kill};
    }
    // Moves the stored time back by a day, so that the server finds the daily deeds out of date.
    // It changes the state alone; the new day begins with the next request that looks at it.
    void BeginTheDayAnew() {
        Prepare([](TeamState& state) {
            List<int32_t>& states = state.team->achievementSets;  // the day's come first
            // The time in milliseconds is split into a high and a low half. A day is taken off the
            // joined number, because the low half may have to borrow: 50000000 less 86400000 falls
            // below zero and takes one from the high half. So both halves are written back.
            const int64_t yesterday = Global::MakeLong(states[1], states[2]) - 86400000;
            states[1] = Global::GetHighInt(yesterday);
            states[2] = Global::GetLowInt(yesterday);
        });
    }
    static int32_t AmberFor(int32_t aid) { return PointsIn(RowOf::Achievement(aid)->rewardGens, GameResourceType::Crystal); }
    /// The Amber in letters about them.
    int32_t ForgottenRewards() {
        // Letters with another title and rewards of another kind are passed over, so 0 can also
        // mean a letter without Amber.
        const Ptr<TeamState> account = Account();
        int32_t amber = 0;
        for (const auto& letter : account->team->mails)
            if (letter->title == "$DeedsReward")
                for (const auto& reward : letter->rewardGens)
                    if (reward->type == int32_t(GameResourceType::Crystal)) amber += reward->point->min;
        return amber;
    }
    // Fights one mission from start to end as won by the first hero. The seed from the start goes
    // back with the result, which ties the two requests together.
    Ptr<GameRequest::EndMissionBattle::ResponseData> WinAMission() {
        const auto begun = Ask<GameRequest::StartMissionBattle>({2, 300023});
        GameRequest::EndMissionBattle::RequestData result;
        result.battleSeed = begun->battleSeed;
        result.stageRank = 1;
        result.enemyKillDescs = Kills();
        const Ptr<TeamState> account = Account();
        result.actorIds = {account->actors[0]->_id};
        result.actorRaces = {account->actors[0]->race};
        const auto won = Ask<GameRequest::EndMissionBattle>(result);
        // Clearing the time lets the next call start at once, so missions can be won in a row. It
        // relies on the mission just fought being the first in the list.
        Prepare([](TeamState& state) { state.missions[0]->battleTime = 0; });  // no waiting
        return won;
    }
};

TEST_F(AchievementAnswersTest, ACompanyWithAPastHasDoneWhatItsDeedsSayAndNothingToday) {
    teamId = Ask<GameRequest::LoginTeam>({1, "workbench", "secret", "", ""})->team->_id;
    Ask<GameRequest::EnterMainViews>({});
    const auto heroes = Account()->actors;
    int taken = 0;
    for (const AchievementData* deed : AchievementRows().GetCachedSortedAchievementDatas()) {
        if (deed->type != int32_t(AchievementType::TotalActorGradeCount)) continue;
        // Heroes above the wanted grade count too, so one hero may serve several deeds.
        const auto have = int32_t(std::ranges::count_if(heroes, [&](const auto& hero) { return hero->grade >= deed->cond->grade; }));
        const int32_t progress = Progress(deed->aid), target = deed->GetTargetProgress();
        taken += progress == AchievementContSchemaUtil::Completed;
        // Completed isn't a count, so a paid deed is read as having its target. Otherwise progress
        // stops at the target: seven heroes for a deed that wants five would give 5.
        EXPECT_EQ(progress == AchievementContSchemaUtil::Completed ? target : progress, std::min(have, target)) << deed->aid;
    }
    // At least one deed must have been paid already, or the branch for Completed would go untried.
    EXPECT_GT(taken, 0);
    constexpr int32_t ThreeBattles = 1011, Daily = 1012;
    // Battles of the past count for the totals but not for today's deeds.
    EXPECT_EQ(Progress(ThreeBattles), 0);
    EXPECT_EQ(Progress(Daily), 0);
}

TEST_F(AchievementAnswersTest, TheServerCountsByItselfAndPaysOnce) {
    constexpr int32_t Daily = 1012, TwoMissions = 1017;  // 60 monsters; 2 missions
    Ask<GameRequest::EnterMainViews>({});
    WinAMission();
    // One mission brings 25 of the 60 monsters.
    EXPECT_EQ(Progress(Daily), 25);
    EXPECT_EQ(Refused<GameRequest::CompleteAchievement>({TwoMissions}), "Achievement_NotCompleted");
    WinAMission();
    EXPECT_EQ(Progress(TwoMissions), 2);

    // Read before the claim, since the payment is checked as a difference and not as a fixed sum.
    const int32_t amber = Account()->team->crystal;
    EXPECT_EQ(Ask<GameRequest::CompleteAchievement>({TwoMissions})->rewards.size(), 2u);
    EXPECT_EQ(Account()->team->crystal, amber + AmberFor(TwoMissions));
    // Completed takes the place of the 2, and from then on a second claim finds nothing to pay.
    EXPECT_EQ(Progress(TwoMissions), AchievementContSchemaUtil::Completed);
    EXPECT_EQ(Progress(1020), 1) << "it counts itself for the day's last one";
    EXPECT_EQ(Refused<GameRequest::CompleteAchievement>({TwoMissions}), "Achievement_NotCompleted");
    EXPECT_EQ(Refused<GameRequest::ResetAchievementsByAids>({{TwoMissions}}), "Achievement_AlreadyCompleted")
        << "or it would be paid again";

    // The next day it begins anew.
    BeginTheDayAnew();
    // After the change of day the paid deed stands at 0 again, and it must not be mistaken for one
    // that was reached and left.
    Ask<GameRequest::ResetAchievementsByTime>({});
    EXPECT_EQ(Progress(TwoMissions), 0);
    EXPECT_EQ(ForgottenRewards(), 0) << "what was taken isn't paid again by letter";
}

TEST_F(AchievementAnswersTest, WhatWasReachedAndNotTakenComesByLetterOnceTheNextDay) {
    constexpr int32_t TwoMissions = 1017;
    Ask<GameRequest::EnterMainViews>({});
    WinAMission();
    WinAMission();
    ASSERT_EQ(Progress(TwoMissions), 2);
    EXPECT_EQ(ForgottenRewards(), 0) << "the day isn't over";
    BeginTheDayAnew();
    // A battle is the first thing the server hears on the new day. It has to close the old day
    // before it counts, or the deed would stand at 3 and yesterday's reward would be lost.
    WinAMission();  // whatever the server counts first
    EXPECT_EQ(Progress(TwoMissions), 1);
    Ask<GameRequest::ResetAchievementsByTime>({});
    // The day was closed by the battle already, so the request above must not send a second
    // letter. Two missions bring 50 monsters, short of 60, so the monster deed adds nothing to the
    // sum.
    EXPECT_EQ(ForgottenRewards(), AmberFor(TwoMissions));
}

TEST_F(AchievementAnswersTest, AVisitThatWasntPaidBeforeItsHoursWereOverIsPaidByLetter) {
    constexpr int32_t AtNoon = 1001;
    // Rounds down to a whole day and then shifts by the server's time zone. With an offset of nine
    // hours the result lies nine hours before the rounded time.
    const int64_t midnight = Now() / PlanSchemaUtil::OneDay * PlanSchemaUtil::OneDay - TimeUtil::ServerTimeZoneOffset();
    const auto comeAt = [&](int hour) {
        // The clock is set first, as the visit is judged by the hour at which the request arrives.
        TimeUtil::SyncTick(midnight + hour * PlanSchemaUtil::OneHour);
        Ask<GameRequest::EnterMainViews>({});
    };
    const auto letters = [this] {
        const Ptr<TeamState> account = Account();
        return std::ranges::count(account->team->mails, String("$DeedsReward"), &MailSchema::title);
    };
    // At 13 the visit counts and stays unpaid. By 15 its hours are over, and the visit at 16 shows
    // that the letter isn't sent a second time.
    comeAt(13);
    ASSERT_EQ(Progress(AtNoon), 1);
    EXPECT_EQ(letters(), 0);
    comeAt(15);
    comeAt(16);
    EXPECT_EQ(Progress(AtNoon), 0);
    EXPECT_EQ(letters(), 1);
}

TEST_F(AchievementAnswersTest, WhatIsGivenForFiveOfADayComesAlongWithFiveThatWereNotTaken) {
    constexpr int32_t ForFive = 1020, FirstOfTen = 1011;
    Ask<GameRequest::EnterMainViews>({});
    // The prize is known by its item type, so the first reward of this deed has to be an item.
    const int32_t prize = RowOf::Achievement(ForFive)->rewardGens[0]->item->itemType;
    // Four falls one short and five is just enough: the deeds from 1011 up to 1014, then up to
    // 1015.
    for (const int32_t done : {4, 5}) {
        Prepare([this, done](TeamState& state) {
            // Both lists are emptied, so that the second round can't find the letter or the deeds
            // of the first.
            state.team->mails = Empty;
            state.achievementConts = Empty;
            for (int32_t aid = FirstOfTen; aid < FirstOfTen + done; ++aid) {
                const AchievementData& deed = *RowOf::Achievement(aid);
                // Deeds of the same type share one container, so an existing one is looked for
                // before another is made.
                Ptr<AchievementContSchema> cont = FindRecord(state.achievementConts, &AchievementContSchema::type, deed.type);
                if (!cont) state.achievementConts.push_back(cont = std::make_shared<AchievementContSchema>());
                cont->teamId = teamId;
                cont->type = deed.type;
                // The packed id goes in first and the progress right after it, as the list is read
                // in pairs. Progress equal to the target means reached but not taken.
                cont->achieves.push_back(AchievementContSchemaUtil::MakeHighInt(int32_t(AchievementSetType::DailyAchievement), aid));
                cont->achieves.push_back(deed.GetTargetProgress());
            }
        });
        BeginTheDayAnew();
        Ask<GameRequest::ResetAchievementsByTime>({});
        const Ptr<TeamState> account = Account();
        const Ptr<MailSchema> letter = FindRecord(account->team->mails, &MailSchema::title, String("$DeedsReward"));
        ASSERT_TRUE(letter);
        const auto brings = [prize](const auto& reward) { return reward->item && reward->item->itemType == prize; };
        // A letter comes in both rounds, for the single deeds. The prize must be in it once with
        // five and not at all with four; the comparison turns into 1 or 0.
        EXPECT_EQ(std::ranges::count_if(letter->rewardGens, brings), done == 5) << done;
    }
}

TEST_F(AchievementAnswersTest, TheClientComesToTheSameProgress) {
    const auto signedIn = Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"});
    TeamSchema& team = *signedIn->team;
    // The login's answer carries these lists beside the team. Without them the client's copy would
    // begin with other deeds than the server's.
    team.actors = signedIn->actors;
    team.items = signedIn->items;
    team.achievementConts = signedIn->achievementConts;
    const auto won = WinAMission();
    const MissionData& mission = *RowOf::Mission(2);
    // Has to say the same as WinAMission: mission 2, won, by the first hero, with the same kills.
    // If one of them is changed alone, the two sides drift apart.
    const MissionBattleResult result{true, {team.actors[0]->_id}, {team.actors[0]->race}, Kills()};
    // Taken once, so that both steps on the client work with the same moment.
    const int64_t now = Now();
    ApplyAnswer(team, *won, MissionSchemaUtil::EndBattle(team, mission, 0, result, now), now);

    const Ptr<TeamState> account = Account();
    // Compared first, because the loop goes through the server's containers and wouldn't notice
    // one too many on the client.
    ASSERT_EQ(team.achievementConts.size(), account->achievementConts.size());
    for (const auto& cont : account->achievementConts)
        EXPECT_EQ(team.FindAchievementCont(cont->type)->achieves, cont->achieves) << "type " << cont->type;
}

TEST_F(AchievementAnswersTest, AttendancePaysOnceADayAndItsEventsBeginAfterTheFifthBattle) {
    EXPECT_EQ(Refused<GameRequest::ReceiveDailyReward>({}), "");
    // The second request on the same day is refused, and the count of days stays at 1.
    EXPECT_EQ(Refused<GameRequest::ReceiveDailyReward>({}), "Event_NothingToTake");
    EXPECT_EQ(Account()->team->dailyRewardCnt, 1);

    const GameRequest::ReceiveSpecialDailyReward::RequestData event{int32_t(SpecialDailyRewardType::NewBacknangEvent)};
    WinBattles(4);
    EXPECT_TRUE(Ask<GameRequest::EnterMainViews>({})->newSpDailyRewards.empty());
    // Before the event has begun it is refused as not running; after its gift was taken, as having
    // nothing to take. The client can tell the two apart.
    EXPECT_EQ(Refused<GameRequest::ReceiveSpecialDailyReward>(event), "Event_NotRunning");
    WinBattles(5);
    EXPECT_FALSE(Ask<GameRequest::EnterMainViews>({})->newSpDailyRewards.empty());
    const auto& days =
        FindRow(BalanceManager::Get<SpecialDailyRewardBalanceData>()->specialDailyRewardDatas, &SpecialDailyRewardData::type, event.type)
            ->rewards;
    const int32_t amber = Account()->team->crystal;
    EXPECT_EQ(Ask<GameRequest::ReceiveSpecialDailyReward>(event)->rewards.size(), 1u);
    // The first day's gift is held against the first row of the event, by the difference in Amber.
    EXPECT_EQ(Account()->team->crystal, amber + PointsIn(days[0], GameResourceType::Crystal));
    EXPECT_EQ(Refused<GameRequest::ReceiveSpecialDailyReward>(event), "Event_NothingToTake");
    // One day back is enough for the next gift. The second day brings two rewards where the first
    // brought one, so it is another row that is paid.
    Prepare([](TeamState& state) { state.spDailyRewards[0]->lastTime -= 86400000; });
    EXPECT_EQ(Ask<GameRequest::ReceiveSpecialDailyReward>(event)->rewards.size(), 2u);
    // An event that hasn't begun for this company stays closed, although another one is running.
    EXPECT_EQ(Refused<GameRequest::ReceiveSpecialDailyReward>({int32_t(SpecialDailyRewardType::SummerEvent)}), "Event_NotRunning");
}

TEST_F(AchievementAnswersTest, OneMoreEventBeginsOnEachOfTheFirstMornings) {
    WinBattles(5);
    // Adds up the new events of five kinds, so it doesn't matter which kind a morning brings, but
    // two at once would show as 2.
    const auto begun = [this](int days) {  // by who comes home so many days after his first
        FoundedBefore(days);
        const auto answer = Ask<GameRequest::EnterMainViews>({});
        return answer->newSpDailyRewards.size() + answer->newSpGrowRewards.size() + answer->newSeasonPasses.size() +
               answer->newJumpingEvents.size() + answer->newDailyAchievementEvents.size();
    };
    // The days rise on one and the same account. An event from an earlier morning must not be
    // reported as new again, or the sum would exceed 1.
    for (const int day : {0, 1, 2, 3, 4, 5, 7, 14}) EXPECT_EQ(begun(day), 1u) << "day " << day;
}

TEST_F(AchievementAnswersTest, TheSecondWeekBringsTwoHeroesAPetAndClothes) {
    WinBattles(5);
    FoundedBefore(7);
    Ask<GameRequest::EnterMainViews>({});
    // Counted after the visit that begins the event and before its first gift, so the difference
    // comes from the gifts.
    const size_t heroes = Account()->actors.size();
    for (int gift = 0; gift < 7; ++gift) {
        Ask<GameRequest::ReceiveSpecialDailyReward>({int32_t(SpecialDailyRewardType::NormalPlanEvent)});
        Prepare([](TeamState& state) {
            // Each gift is a day's wait from the last. Without this step the second request would
            // find nothing to take.
            for (const auto& event : state.spDailyRewards) event->lastTime -= PlanSchemaUtil::OneDay;
        });
    }
    // All seven gifts together are checked, not the day on which each thing comes.
    EXPECT_EQ(Account()->actors.size(), heroes + 2);
    EXPECT_EQ(std::ranges::count_if(Account()->items, [](const auto& item) { return ItemTypeUtil::IsPet(item->type); }), 1);
    EXPECT_EQ(Account()->team->costumes.size(), 1u);
}

TEST_F(AchievementAnswersTest, AGivenCostumeThatWasBoughtBeforeComesAsThimbles) {
    constexpr int32_t ClothesDay = 5;
    WinBattles(5);
    FoundedBefore(7);
    Ask<GameRequest::EnterMainViews>({});
    // Puts the event back to the same count each time and clears its last time, so two calls
    // receive the same gift twice.
    const auto take = [this] {
        Prepare([](TeamState& state) {
            for (const auto& event : state.spDailyRewards) {
                event->cnt = ClothesDay;
                event->lastTime = 0;
            }
        });
        Ask<GameRequest::ReceiveSpecialDailyReward>({int32_t(SpecialDailyRewardType::NormalPlanEvent)});
        return Account()->team;
    };
    // The first call brings the costume itself, and the coins are read after it. So the rise in
    // the next line comes from the second, repeated gift.
    const int32_t before = take()->costumeCoin;
    EXPECT_GT(take()->costumeCoin, before);
}

TEST_F(AchievementAnswersTest, ProgressAboveALoweredTargetCanBeClaimed) {
    Prepare([](TeamState& state) {
        const auto cont = std::make_shared<AchievementContSchema>();
        cont->teamId = state.team->_id;
        cont->type = int32_t(AchievementType::TotalAdventureBattleCount);
        // The 3 in the top byte is the set and the rest is the id, so the first number is 50331648
        // + 3001 = 50334649. The second is the progress, far above the target.
        cont->achieves = {3 << 24 | 3001, 70};  // 10 now
        state.achievementConts.push_back(cont);
    });
    // Too much progress is refused just like too little until the login has put the record right,
    // so the order of these three requests is the point of the test.
    EXPECT_EQ(Refused<GameRequest::CompleteAchievement>({3001}), "Achievement_NotCompleted");
    Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"});
    EXPECT_EQ(Refused<GameRequest::CompleteAchievement>({3001}), "");
}

TEST_F(AchievementAnswersTest, ADeedOfYesterdayAboveALoweredTargetComesByLetter) {
    constexpr int32_t TwoMissions = 1017;
    Ask<GameRequest::EnterMainViews>({});
    // The mission is won to make a record for the deed, which the loop below then changes.
    WinAMission();
    Prepare([](TeamState& state) {
        // Goes through the pairs by twos: the id is at i and its progress at i + 1. The condition
        // i + 2 <= size leaves out a pair that isn't whole.
        for (const auto& cont : state.achievementConts)
            for (size_t i = 0; i + 2 <= cont->achieves.size(); i += 2)
                if (AchievementContSchemaUtil::GetAidFromHighInt(cont->achieves[i]) == TwoMissions) cont->achieves[i + 1] = 4;  // of five
    });
    // Shows that the loop found the deed; otherwise it would still stand at 1 and no letter would
    // be due.
    ASSERT_EQ(Progress(TwoMissions), 4);
    BeginTheDayAnew();
    // The login meets an old day and a progress of 4 for a target of 2 at once. The deed has to
    // count as reached before the day is cleared, or its reward would be lost.
    Ask<GameRequest::LoginTeam>({1, "fern", "secret", "", "Fern"});
    EXPECT_EQ(ForgottenRewards(), AmberFor(TwoMissions));
}

}  // namespace
}  // namespace game
