#include "account/team/SquadSchemaUtil.h"
#include "data/ManorRecords.h"
#include "server/requests/ManorRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;
constexpr int32_t Yard = 1;

class ManorAnswersTest : public ServerFixture {
protected:
    static const ManorDefenseBalanceData& Rows() { return *BalanceManager::GetManorDefenseBalanceData(); }
    static int32_t StageOf(int32_t degree) { return Rows().FindManor(Yard)->GetDegreeData(degree)->stageId; }
    static int32_t SquadIdx(int32_t place) { return SquadSchemaUtil::GetManorDefenseSquadIdx(Yard, place); }
    static EndManorDefenseBattle::RequestData Held(int32_t degree, int32_t seed, int32_t place) {
        return {true, true, Yard, StageOf(degree), seed, Rows().CalcScore(Yard, degree, 200, 10, 4, 4, 20), SquadIdx(place)};
    }

    /// Enough oil, and in each squad of the yard a hero of its own.
    void Muster() {
        Prepare([](TeamState& state) {
            state.team->energy = 500;
            for (int32_t i = 0; i < Rows().maxBattleCnt; ++i) {
                const auto squad = std::make_shared<SquadSchema>();
                squad->idx = SquadIdx(i);
                squad->slots.push_back(std::make_shared<SquadSlotSchema>());
                squad->slots.front()->actorId = state.team->actors[size_t(i) % state.team->actors.size()]->_id;
                state.team->squads.push_back(squad);
            }
        });
    }
    Ptr<ManorDefenseSchema> Own() const { return Account()->team->GetManorDefense(); }
};

TEST_F(ManorAnswersTest, AStepHeldOpensTheNextAndItsHeroesRest) {
    Muster();
    EXPECT_EQ(Refused<StartManorDefenseBattle>({Yard, StageOf(1)}), "Manor_StepLocked");
    const int32_t seed = Ask<StartManorDefenseBattle>({Yard, StageOf(0)})->battleSeed;
    EXPECT_EQ(Own()->battleCnt, 1) << "a try counts from its beginning";
    EXPECT_NE(Refused<EndManorDefenseBattle>(Held(0, seed + 1, 0)), "");
    const int32_t oil = Account()->team->energy;
    const auto end = Ask<EndManorDefenseBattle>(Held(0, seed, 0));
    EXPECT_EQ(end->degree, 1);
    EXPECT_FALSE(end->isChallenge);
    EXPECT_FALSE(end->rewards.empty());
    EXPECT_GT(end->newRank, 0);
    EXPECT_EQ(Account()->team->energy, oil - Rows().energyCost);
    EXPECT_EQ(Own()->GetManor(Yard)->degree, 1);
    EXPECT_EQ(Own()->GetManor(Yard)->usedActorIds.size(), 1u);
    EXPECT_NE(Refused<EndManorDefenseBattle>(Held(0, seed, 1)), "") << "told twice";

    const int32_t again = Ask<StartManorDefenseBattle>({Yard, StageOf(1)})->battleSeed;
    EXPECT_NE(Refused<EndManorDefenseBattle>(Held(1, again, 0)), "") << "they rest until tomorrow";
}

TEST_F(ManorAnswersTest, TheSixthBattleIsForTheScoreAlone) {
    Muster();
    for (int32_t i = 0; i < Rows().maxBattleCnt; ++i) Ask<StartManorDefenseBattle>({Yard, StageOf(0)});
    Prepare([](TeamState& state) { state.team->energy = 0; });
    const int32_t seed = Ask<StartManorDefenseBattle>({Yard, StageOf(0)})->battleSeed;
    const auto end = Ask<EndManorDefenseBattle>(Held(0, seed, 0));
    EXPECT_TRUE(end->isChallenge);
    EXPECT_TRUE(end->rewards.empty());
    EXPECT_EQ(end->degree, 1);
    EXPECT_TRUE(Own()->GetManor(Yard)->usedActorIds.empty());
}

TEST_F(ManorAnswersTest, TowersMustBePaidAndHandsHired) {
    const auto layout = std::make_shared<ManorLayoutSchema>();
    const auto put = [&](int32_t type, float x) {
        layout->towers.push_back(std::make_shared<TowerLayoutSchema>());
        *layout->towers.back() = {type, x, 0, 90};
    };
    put(1, 0.5f);
    put(3, 3);
    Ask<SaveManorLayout>({Yard, layout});
    EXPECT_EQ(Own()->GetManor(Yard)->GetLayout(0)->towers.size(), 2u);
    put(1, 6.5f);
    EXPECT_NE(Refused<SaveManorLayout>({Yard, layout}), "") << "two of a kind";
    layout->towers.pop_back();
    for (const int32_t type : {2, 4, 5, 6}) put(type, float(type) + 0.5f);
    EXPECT_NE(Refused<SaveManorLayout>({Yard, layout}), "") << "too dear, and of a kind for later steps";

    EXPECT_NE(Refused<UpdateMercenarySlot>({Yard, {1, 0, 0, 0}}), "") << "not hired";
    Prepare([](TeamState& state) { state.team->gold = 100000; });
    Ask<BuyMercenary>({1});
    EXPECT_NE(Refused<BuyMercenary>({1}), "");
    EXPECT_EQ(Ask<UpgradeMercenary>({1})->upgradeCnt, 1);
    Ask<UpdateMercenarySlot>({Yard, {1, 0, 0, 0}});
    EXPECT_EQ(Own()->GetManor(Yard)->mercSlots.front(), 1);
    EXPECT_NE(Refused<UpdateMercenarySlot>({Yard, {1, 1, 0, 0}}), "") << "in two places at once";
}

}  // namespace
}  // namespace game
