/*
 * Plays three mini games by sending requests to the sandbox server and checks seeds, scores,
 * ranks, tries, daily gifts and weekly prizes. A play begins with a start request that hands out a
 * seed, and the end request has to bring that same seed back with a score. The tests share the
 * account and the clock of the fixture, so a test that crosses midnight or a week moves the clock
 * or writes the past into the account by hand. Refused gives the reason as text, and an empty text
 * means that the request went through.
 */
#include "account/modes/MiniGameScores.h"
#include "core/TimeUtil.h"
#include "data/MinigameRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "engine/text/Format.h"
#include "server/requests/MinigameRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;
constexpr int32_t Sorting = 10, Kitchen = 12, Plate = 13;

class MiniGameAnswersTest : public ServerFixture {
protected:
    int32_t StartKitchen() { return Ask<StartMiniGameCookingRecipe>({Kitchen})->minigameSeed; }
    // Writes two entries as if the team had played the week before: a score filed under the game
    // and that week, and the week itself filed under the game.
    void HavePlayedLastWeek() {
        const auto& plan = MiniGameRows().cookingRecipe->rankResetPlan;
        // One tick before the start of the running period lies in the one before, so asking again
        // from there gives the start of last week.
        const int64_t lastWeek = PlanSchemaUtil::GetPeriodStart(plan, PlanSchemaUtil::GetPeriodStart(plan, Now()) - 1);
        sandbox->GetAccounts().Post(Format("game {0} in the week of {1}", Kitchen, lastWeek), teamId, "999999");
        sandbox->GetAccounts().Post(Format("last week at game {0}", Kitchen), teamId, Format("{0}", lastWeek));
    }
    int64_t CountPrizes() const {
        const Ptr<TeamState> state = Account();
        return std::ranges::count(state->team->mails, String("$MiniGameReward"), &MailSchema::title);
    }
};

TEST_F(MiniGameAnswersTest, APlayCountsOnceAndOnlyWhatItCanBring) {
    // The limit comes from the same rules and table row the game uses, so the test still fits when
    // the table changes: highest is accepted below and highest + 1 is not.
    const int32_t highest = CookingRecipeScoreManager::Highest(*MiniGameRows().cookingRecipe, 90);
    using End = EndMiniGameCookingRecipe;
    EXPECT_NE(Refused<End>({Kitchen, 1, 100}), "") << "nobody has begun";
    const int32_t seed = StartKitchen();
    // These refusals must not use up the play, because the first accepted score below comes with
    // the same seed.
    EXPECT_NE(Refused<End>({Kitchen, seed + 1, 100}), "");
    EXPECT_NE(Refused<End>({Kitchen, seed, highest + 1}), "");
    EXPECT_NE(Refused<EndMiniGameKnifeHit>({Plate, seed, 100}), "") << "the seed of another game";
    const auto first = Ask<End>({Kitchen, seed, 100});
    EXPECT_EQ(first->oldRank, 0);
    // A new rank above 1 shows that the list already holds better scores than 100.
    EXPECT_GT(first->newRank, 1);
    EXPECT_NE(Refused<End>({Kitchen, seed, 200}), "") << "told twice";

    const auto best = Ask<End>({Kitchen, StartKitchen(), highest});
    EXPECT_EQ(best->newRank, 1);
    EXPECT_EQ(Ask<End>({Kitchen, StartKitchen(), 5})->bestScore, highest) << "the best of the week stays";
}

TEST_F(MiniGameAnswersTest, AYoungCompanyFindsOneStallMoreFromTimeToTime) {
    struct {
        int days;
        bool canSort, canThrow;
    } cases[] = {{0, false, false}, {4, false, true}, {8, true, true}};
    for (const auto& c : cases) {
        FoundedBefore(c.days);
        EXPECT_EQ(Refused<StartMiniGameMobDivision>({Sorting}), c.canSort ? "" : "MiniGame_Closed") << c.days;
        EXPECT_EQ(Refused<StartMiniGameKnifeHit>({Plate}), c.canThrow ? "" : "MiniGame_Closed") << c.days;
        EXPECT_EQ(Refused<StartMiniGameCookingRecipe>({Kitchen}), "") << c.days;
    }
}

TEST_F(MiniGameAnswersTest, SortingIsReckonedByItsLog) {
    FoundedBefore(30);
    const int32_t seed = Ask<StartMiniGameMobDivision>({Sorting})->minigameSeed;
    // Two answers, both right, at 100 and 900. The log is the same in both requests below, so only
    // the claimed score decides: 9999 is refused and 200 accepted.
    const auto log = std::make_shared<EndMiniGameMobDivision::ActionData>();
    log->btnType = {0, 1};
    log->actTime = {100, 900};
    log->right = {1, 1};
    EXPECT_NE(Refused<EndMiniGameMobDivision>({Sorting, seed, 9999, log}), "");
    EXPECT_EQ(Refused<EndMiniGameMobDivision>({Sorting, seed, 200, log}), "");
}

TEST_F(MiniGameAnswersTest, TriesRunOutAndTheGiftComesAfterAPlay) {
    FoundedBefore(30);
    EXPECT_NE(Refused<GetMiniGameDailyJoinRewards>({Sorting}), "") << "not played yet";
    // None of these plays is ended. Starting alone uses up the three tries, and it is enough for
    // the gift below.
    for (int i = 0; i < 3; ++i) Ask<StartMiniGameMobDivision>({Sorting});
    EXPECT_EQ(Refused<StartMiniGameMobDivision>({Sorting}), "MiniGame_NoTriesLeft");
    const int32_t before = Account()->team->crystal;
    Ask<GetMiniGameDailyJoinRewards>({Sorting});
    EXPECT_GT(Account()->team->crystal, before);
    EXPECT_NE(Refused<GetMiniGameDailyJoinRewards>({Sorting}), "") << "once a day";
}

TEST_F(MiniGameAnswersTest, WhoeverPlaysOverMidnightFindsThatDaysGiftAmongHisLettersOnce) {
    const int32_t seed = StartKitchen();
    // The play begins on the first day and ends on the second. The second day's gift is taken by
    // request, so on the third day only the first day's is still owed, which makes one letter.
    TimeUtil::SyncTick(Now() + PlanSchemaUtil::OneDay);
    Ask<EndMiniGameCookingRecipe>({Kitchen, seed, 100});
    StartKitchen();
    Ask<GetMiniGameDailyJoinRewards>({Kitchen});
    TimeUtil::SyncTick(Now() + PlanSchemaUtil::OneDay);
    Ask<LoginTeam>({1, "fern", "secret", "", "Fern"});
    const Ptr<TeamState> state = Account();
    EXPECT_EQ(std::ranges::count(state->team->mails, String("$MiniGameGift"), &MailSchema::title), 1);
}

TEST_F(MiniGameAnswersTest, TheListHasPagesAndEverybodyInIt) {
    // Page -1 asks for the page on which the team itself stands, which is empty as long as it has
    // no score.
    EXPECT_TRUE(Ask<GetMiniGameRankingPaged>({Kitchen, false, -1})->pageRanks.empty()) << "nobody is near who hasn't played";
    EXPECT_EQ(Ask<GetMyMiniGameRanking>({Kitchen})->myRank, 0);
    // A score of 1 puts the team at the very end, so its rank equals the total and its page is the
    // last one.
    Ask<EndMiniGameCookingRecipe>({Kitchen, StartKitchen(), 1});
    const auto near = Ask<GetMiniGameRankingPaged>({Kitchen, false, -1});
    EXPECT_EQ(near->myRank, near->totalRank);
    EXPECT_EQ(near->page, near->maxPageIndex);
    EXPECT_EQ(near->teams.size(), near->pageRanks.size());
    EXPECT_EQ(near->repActors.size(), near->pageRanks.size());
    EXPECT_EQ(Ask<GetMiniGameRankingPaged>({Kitchen, true, -1})->pageTopRank, 1);
}

TEST_F(MiniGameAnswersTest, TheWeeksPrizeComesByLetterOnce) {
    HavePlayedLastWeek();
    for (int i = 0; i < 2; ++i) {
        Ask<LoginTeam>({1, "fern", "secret", "", "Fern"});
        EXPECT_EQ(CountPrizes(), 1);
    }
}

TEST_F(MiniGameAnswersTest, APlayOverTheEndOfTheWeekDoesNotCostItsPrize) {
    // The play has to begin before last week's entries are written, and no sign-in follows: the
    // letter must be there once the play has ended.
    const int32_t seed = StartKitchen();
    HavePlayedLastWeek();
    Ask<EndMiniGameCookingRecipe>({Kitchen, seed, 100});
    EXPECT_EQ(CountPrizes(), 1);
}

}  // namespace
}  // namespace game
