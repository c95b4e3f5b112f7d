/*
 * Puts the manor defense requests to the sandbox server and checks both its answers and the
 * account they leave behind. The fixture sets the clock, fills the team's purse and places one
 * hero in the defending squad. A battle is a pair of requests: Start yields a seed, and Ended
 * builds the closing request around it. Refusals are compared by their error text, where an empty
 * text means that the request went through.
 */
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/ManorDataUtil.h"
#include "data/RankRecords.h"
#include "server/requests/ManorRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

struct ManorAnswersTest : ServerFixture {
    static constexpr int64_t Evening = 1797811200000, Day = 86'400'000;
    static constexpr int32_t Yard = 1;
    const int32_t squad = SquadSchemaUtil::GetManorDefenseSquadIdx(Yard, 0);

    // The clock is set first, so that the account is prepared and the squad assigned at the same
    // moment the tests later pass to GetCurEnergy.
    ManorAnswersTest() {
        TimeUtil::SyncTick(Evening);
        Prepare([](TeamState& state) {
            state.team->level = 12;
            state.team->gold = 100'000;
            state.team->energy = 100;
        });
        const List<Ptr<SquadSlotSchema>> heroes = {
            std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Account()->actors.at(0)->_id})};
        Ask<AssignActorsToSquads>({{squad}, {heroes}, {Empty}, 0});
    }

    static const ManorData& Manor() { return *ManorDefenseRows().FindManor(Yard); }
    static int32_t Stage(int32_t degree) { return ManorDataUtil::GetStageId(Manor(), degree); }
    Ptr<StartManorDefenseBattle::ResponseData> Start(int32_t degree = 0) { return Ask<StartManorDefenseBattle>({Yard, Stage(degree)}); }
    // Builds the report of a battle at the first step, whatever step the manor has reached. The
    // seed must come from a Start that is still open, and the score is worked out with the game's
    // own formula so that the server can accept it.
    EndManorDefenseBattle::RequestData Ended(int32_t seed) {
        const int32_t score = ManorDefenseRows().CalcScore(Yard, 0, 200, 10, 1, 1, 50);
        return {true, true, Yard, Stage(0), seed, score, squad};
    }
    Ptr<ManorSchema> Own() { return Account()->manorDefense->GetManor(Yard); }
};

TEST_F(ManorAnswersTest, AHeldDoorOpensTheNextStepAndTiresItsHeroesUntilTomorrow) {
    EXPECT_EQ(Refused<StartManorDefenseBattle>({Yard, Stage(1)}), "Manor_StepLocked");
    // Read before Start, so the 5 energy expected below covers the whole battle, whichever of the
    // two requests takes it.
    const int32_t energy = Account()->team->GetCurEnergy(Evening);
    const auto sent = Ended(Start()->battleSeed);
    const auto held = Ask<EndManorDefenseBattle>(sent);
    EXPECT_FALSE(held->isChallenge);
    EXPECT_FALSE(held->rewards.empty());
    EXPECT_EQ(held->usedActorIds, List<String>{Account()->actors.at(0)->_id});
    EXPECT_EQ(Account()->team->GetCurEnergy(Evening), energy - 5);
    EXPECT_EQ(Own()->degree, 1);
    EXPECT_EQ(Refused<EndManorDefenseBattle>(sent), "Mission_NoBattle") << "it pays once";

    // Start still succeeds here, since Ask fetches the seed; it is the closing request that is
    // refused, because the only hero in the squad was used a moment ago.
    EXPECT_EQ(Refused<EndManorDefenseBattle>(Ended(Start()->battleSeed)), "Manor_NotPossible") << "he rests";
    TimeUtil::SyncTick(Evening + Day);
    EXPECT_EQ(Refused<EndManorDefenseBattle>(Ended(Start()->battleSeed)), "");
}

TEST_F(ManorAnswersTest, TheSixthBattleOfADayIsForTheScoreAlone) {
    for (int i = 0; i < 5; ++i) Start();  // left each time: a try counts from its beginning
    const int32_t energy = Account()->team->GetCurEnergy(Evening);
    // Five tries are used up by now, so this one is a challenge: no energy, no rewards and no
    // tired heroes, but the degree and the ranking score still move.
    const auto held = Ask<EndManorDefenseBattle>(Ended(Start()->battleSeed));
    EXPECT_TRUE(held->isChallenge);
    EXPECT_EQ(held->battleCnt, 5);
    EXPECT_TRUE(held->rewards.empty());
    EXPECT_TRUE(held->usedActorIds.empty());
    EXPECT_EQ(Account()->team->GetCurEnergy(Evening), energy);
    EXPECT_EQ(Own()->degree, 1) << "the step counts all the same";
    EXPECT_GT(Ask<GetManorDefenseRankingList>({Yard, false, 0})->myScore, 0);
}

TEST_F(ManorAnswersTest, NoScoreIsBetterThanABattleCanBe) {
    auto sent = Ended(Start()->battleSeed);
    // Doubling takes the score above what the server allows for this battle, and the refusal must
    // leave the degree at 0.
    sent.score *= 2;
    EXPECT_EQ(Refused<EndManorDefenseBattle>(sent), "Manor_NotPossible");
    EXPECT_EQ(Own()->degree, 0);
}

TEST_F(ManorAnswersTest, TowersStandAsTheyWerePutAndNeverTooMany) {
    const auto layout = std::make_shared<ManorLayoutSchema>();
    // Adds to the one layout that all the requests here share, so each later save sends the
    // earlier towers again.
    const auto put = [&layout](int32_t type, float x) {
        layout->towers.push_back(std::make_shared<TowerLayoutSchema>(TowerLayoutSchema{type, x, 1.5f, 90}));
    };
    put(1, 0.5f);
    put(3, 3);
    Ask<SaveManorLayout>({Yard, layout});
    put(1, 5.5f);
    EXPECT_EQ(Refused<SaveManorLayout>({Yard, layout}), "Manor_NotPossible") << "one of each kind";
    layout->towers.back()->type = 6;
    EXPECT_EQ(Refused<SaveManorLayout>({Yard, layout}), "Manor_NotPossible") << "not at this step";
    // The sent layout holds three towers by now. Finding two shows that the refused saves changed
    // nothing and that the kept layout does not grow with the sent one.
    const Ptr<ManorLayoutSchema> kept = Own()->GetLayout(0);
    ASSERT_EQ(kept->towers.size(), 2u);
    EXPECT_EQ(kept->FindTower(3)->x, 3);
}

TEST_F(ManorAnswersTest, OnlyWhoIsHiredMindsADoorAndOnlyOnce) {
    EXPECT_EQ(Refused<UpdateMercenarySlot>({Yard, {1}}), "Manor_NotPossible");
    const int32_t gold = Account()->team->gold;
    Ask<BuyMercenary>({1});
    EXPECT_EQ(Account()->team->gold, gold - 5000);
    EXPECT_EQ(Refused<BuyMercenary>({1}), "Manor_NotPossible");
    EXPECT_EQ(Ask<UpgradeMercenary>({1})->upgradeCnt, 1);
    // The list is read by place: here one mercenary would stand in two places, and in the next
    // request he would stand at index 3, which is still closed.
    EXPECT_EQ(Refused<UpdateMercenarySlot>({Yard, {1, 1}}), "Manor_NotPossible");
    EXPECT_EQ(Refused<UpdateMercenarySlot>({Yard, {0, 0, 0, 1}}), "Manor_NotPossible") << "that place opens later";
    // A 0 leaves its place empty, so mercenary 1 ends up at index 1.
    Ask<UpdateMercenarySlot>({Yard, {0, 1}});
    EXPECT_EQ(Own()->GetAssignedMercenarySlot(1), 1);
}

}  // namespace
}  // namespace game
