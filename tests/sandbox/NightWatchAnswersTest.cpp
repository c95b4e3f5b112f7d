/*
 * Covers the raid office, the great bosses and the share that friends get of a victory. Most steps
 * are requests to the server, but the rules for scores and victories are also called directly with
 * a table row or a bare team. Much depends on the hour, so the tests move the clock over the
 * closing of the office, over midnight, over the end of a week and into the next year. Where two
 * players take part, teamId says in whose name the next request goes out and has to be switched by
 * hand.
 */
#include "account/modes/ArenaDeals.h"
#include "account/modes/WorldBossRules.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/WorldBossRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

class NightWatchAnswersTest : public ServerFixture {
protected:
    NightWatchAnswersTest() {
        Prepare([](TeamState& state) { state.team->level = 30; });
    }
};

}  // namespace

TEST_F(NightWatchAnswersTest, AHeroWhoWasOutWhenTheBookWasClosedIsPaidOnce) {
    const String hero = Account()->actors.at(0)->_id;
    Ask<EnterRaidOffice>({});
    EXPECT_NE(Refused<AssignActorToRaidOfficeSlot>({99, hero}), "");
    EXPECT_NE(Refused<AssignActorToRaidOfficeSlot>({2, hero}), "") << "not before the third rank";
    EXPECT_NE(Refused<AssignActorToRaidOfficeSlot>({1, "somebody"}), "");
    Ask<AssignActorToRaidOfficeSlot>({1, hero});
    EXPECT_NE(Refused<AssignActorToRaidOfficeSlot>({1, hero}), "") << "he is out";
    EXPECT_NE(Refused<GetRaidOfficeReward>({}), "") << "the book is open";

    constexpr int64_t Hour = 3'600'000;
    // 26 hours are more than a day, so a daily closing lies in between whatever the hour at which
    // the test begins.
    TimeUtil::SyncTick(Now() + 26 * Hour);
    const auto office = Ask<EnterRaidOffice>({});
    EXPECT_EQ(office->lastOfficeSlotNum, 1);
    ASSERT_EQ(office->actors.size(), 1u);
    EXPECT_GT(office->actors[0]->hiredCnt, 0);
    const int64_t before = Account()->team->gold;
    Ask<GetRaidOfficeReward>({});
    // Only the difference counts, because the account has gold from the start. The second request
    // is refused, so the 2000 are paid once.
    EXPECT_EQ(Account()->team->gold - before, 2000);
    EXPECT_NE(Refused<GetRaidOfficeReward>({}), "");
    EXPECT_GT(Ask<GetArenaHireHelpRankingPaged>({true, true, true, 0})->myRank, 0);
    EXPECT_EQ(Ask<GetArenaHireHelpRankingPaged>({false, false, true, 0})->myRank, 0) << "they have helped nobody";
}

TEST_F(NightWatchAnswersTest, AGreatBossCountsForTheWeekAndForThreeVictoriesADay) {
    const WorldBossData& season = *ArenaRows().FindWorldBossData(1);
    EXPECT_EQ(WorldBossRules::GetMaxGainableScore(season, 1), 1700);
    EXPECT_EQ(WorldBossRules::GetMinGainableScore(season, 1), 1000);
    // The score of a victory lies between the two bounds above: 1000 <= 1410 <= 1700. A difficulty
    // that the season doesn't have gives 0.
    EXPECT_EQ(WorldBossRules::CalcScore(season, 1, 180, {1}), 1410);
    EXPECT_EQ(WorldBossRules::CalcScore(season, 99, 180, {1}), 0);
    // Category, season and difficulty are packed into one number: 67109121 = 4 * 2^24 + 1 * 2^8 +
    // 1.
    EXPECT_EQ(GameType::Make(GameCategoryType::WorldBoss, 1, 1), 67109121);
    EXPECT_FALSE(WorldBossRules::GetRewardGens(season, 1, false).empty());

    const int32_t current = Ask<EnterWorldBoss>({})->entry->season;
    // A bare team that belongs to no account is enough here, because the victories are booked
    // directly on the record.
    TeamSchema team;
    // Three victories, the middle one as a helper, so two are counted.
    for (const bool isHelper : {false, true, false}) {
        const ArenaDeals::Won won{.gameType = GameType::Make(GameCategoryType::WorldBoss, current, 1), .isHelper = isHelper};
        ArenaDeals::Win(team, won, Now());
    }
    ASSERT_TRUE(team.FindWorldBossEntry(current));
    EXPECT_EQ(team.FindWorldBossEntry(current)->successCnt, 2) << "help doesn't count";
    for (const WorldBossRankingType type : {WorldBossRankingType::GuildScore, WorldBossRankingType::DamageTaken}) {
        const auto page = Ask<GetWorldBossRankingList>({1, int32_t(type), true, 0});
        EXPECT_EQ(page->myRank, 0);
        EXPECT_GT(page->totalRank, 0);
        ASSERT_GT(page->pageRanks.size(), 1u);
        // The list runs from the highest score down.
        EXPECT_GE(page->pageRanks[0]->s, page->pageRanks[1]->s);
        EXPECT_EQ(page->teams.size(), page->pageRanks.size());
    }
    EXPECT_EQ(Ask<GetWorldBossTopRankerList>({1, 0, 3})->ranks.size(), 3u);
    // An unknown season and a negative start give an empty list and no refusal.
    EXPECT_TRUE(Ask<GetWorldBossTopRankerList>({77, -3, 3})->ranks.empty());
}

TEST_F(NightWatchAnswersTest, AfterTheLastSeasonTheYardIsOpenAllTheSame) {
    // One day after the last season in the table no boss is running. The request must still be
    // answered, with neither a boss nor an entry in it.
    const WorldBossData& last = *ArenaRows().worldBossDatas.back();
    TimeUtil::SyncTick(last.openPlan->endDate + PlanSchemaUtil::OneDay);
    const auto told = Ask<EnterWorldBoss>({});  // whoever looks at rooms and invitations asks for this first
    EXPECT_FALSE(told->worldBoss);
    EXPECT_FALSE(told->entry);
}

TEST_F(NightWatchAnswersTest, AGreatBossBeatenAloneCountsAndFriendsFindAShareOfIt) {
    constexpr int64_t Monday = 1797811200000, Day = PlanSchemaUtil::OneDay, Battle = 3 * 60'000;  // the season's first day
    TimeUtil::SyncTick(Monday + 2 * Day);
    const String fern = teamId;
    // The id is emptied before signing in under the other name and then taken from the answer.
    // Fern's own id is kept, because the test goes back and forth between the two.
    teamId = Empty;
    const String moss = teamId = Ask<LoginTeam>({1, "moss", "secret", "", "Moss"})->team->_id;
    Ask<InviteFriend>({fern});
    teamId = fern;
    Ask<AcceptFriendInvitation>({moss});

    const auto season = Ask<EnterWorldBoss>({})->entry->season;
    const auto hero = Account()->actors.at(0);
    constexpr int32_t Difficulty = 2;
    // One whole victory: start the battle, let three minutes pass, send the result. Each call
    // moves the clock, which the midnight check below makes use of.
    const auto win = [&] {
        Ask<StartArenaBattle>({GameType::Make(GameCategoryType::WorldBoss, season, Difficulty), false, true, hero->race, Empty});
        TimeUtil::SyncTick(Now() + Battle);
        const auto told = std::make_shared<EndArenaBattle::ExtraData>();
        told->gameScore = 1200;
        told->actorRecords.push_back(
            std::make_shared<EndArenaBattle::ActorRecord>(EndArenaBattle::ActorRecord{hero->_id, hero->race, 5000, 700, 90}));
        return Ask<EndArenaBattle>({false, 1, told});
    };
    auto won = win();
    EXPECT_EQ(won->myTotalDamageDealtScore, 5000);
    EXPECT_GT(won->myTotalDamageDealtRank, 0);
    EXPECT_EQ(won->myDamageTakenScore, 700);
    // The listed score puts the difficulty before the damage: 2 * 1,000,000,000 + 5000 =
    // 2,000,005,000. Less than a billion of damage can't make up for a lower difficulty.
    constexpr int32_t Damage = int32_t(WorldBossRankingType::TotalDamageDealt);
    EXPECT_EQ(Ask<GetWorldBossRankingList>({season, Damage, true, 0})->myScore, Difficulty * 1'000'000'000LL + 5000)
        << "whoever dares more stands higher";

    // Whether a victory is shared is a matter of chance, so the test goes on winning until one is.
    // A day passes before each try because the victories of a day are limited.
    for (int day = 0; day < 60 && !won->isRewardShared; ++day) {  // three of ten are so good
        TimeUtil::SyncTick(Now() + Day);
        won = win();
    }
    ASSERT_TRUE(won->isRewardShared);
    const auto gifts = sandbox->GetAccounts().Load(moss)->team->friendCommonRewardRewards;
    ASSERT_EQ(gifts.size(), 1u);
    EXPECT_EQ(gifts[0]->friendId, fern);

    const WorldBossData& row = *ArenaRows().FindWorldBossData(season);
    // Starts the battle a minute and a half before the next reset. It takes three minutes and ends
    // as long after it, yet it counts for the day on which it began, so the new day still has all
    // its victories left.
    TimeUtil::SyncTick(PlanSchemaUtil::GetPeriodStart(row.resetPlan, Now()) + Day - Battle / 2);
    win();
    EXPECT_EQ(Ask<EnterWorldBoss>({})->entry->GetRemainedSuccessCount(Now()), row.maxSuccessCnt) << "it began before midnight";

    teamId = moss;
    EXPECT_FALSE(Ask<ReceiveFriendCommonRewards>({{gifts[0]->id}})->rewards.empty());

    // The search for a shared victory may already have gone past the end of the week; taking the
    // later time keeps the clock from being turned back.
    TimeUtil::SyncTick(std::max(Now(), Monday + 7 * Day));
    teamId = Empty;
    teamId = Ask<LoginTeam>({1, "fern", "secret", "", "Fern"})->team->_id;
    const auto letters = Account()->team->mails;
    const auto prize = std::ranges::find_if(letters, [](const auto& letter) { return letter->title == "$WorldBossReward"; });
    ASSERT_NE(prize, letters.end());
    // Monday + 6 days is the Sunday's midnight, and one tick less is the last moment of the week,
    // which the letter has to name.
    EXPECT_NE((*prize)->msg.find(Format("{0}", Monday + 6 * Day - 1)), std::string::npos) << "weeks begin on Sunday: " << (*prize)->msg;

    TimeUtil::SyncTick(Monday + 367 * Day);  // the same boss comes again, and everybody begins anew
    // The same boss returns after a year under a number that is four higher. That keeps the ranks
    // of both years apart: the new list doesn't know the team, the old one still does.
    EXPECT_EQ(Ask<EnterWorldBoss>({})->entry->season, season + 4);
    const auto rankIn = [&](int32_t which) {
        return Ask<GetWorldBossRankingList>({which, int32_t(WorldBossRankingType::AccumHuntScore), true, 0})->myRank;
    };
    EXPECT_EQ(rankIn(season + 4), 0);
    EXPECT_GT(rankIn(season), 0) << "what was done stays known";
}

}  // namespace game
