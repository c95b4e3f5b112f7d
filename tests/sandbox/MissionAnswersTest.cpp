/*
 * Fights mission battles through the server's requests and checks what a victory changes: which
 * heroes have to rest and how many steps of difficulty stand open. Each battle is a pair of
 * requests, and the seed from the start has to go into the result. Between battles the tests set
 * the stored missions back by hand, so that one account can fight again at once.
 */
#include <algorithm>
#include <numeric>

#include "account/hero/ActorSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "server/requests/MissionRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using MissionAnswersTest = ServerFixture;

TEST_F(MissionAnswersTest, HeroesOfAFeastRestOnceTheyHaveWon) {
    constexpr int32_t Feast = 5, Stage = 300050;
    // The rank decides the outcome: 0 is a defeat and leaves the list of used heroes empty, 1 is a
    // victory and puts the one hero who fought on it.
    const auto fight = [&](int32_t rank) {
        Prepare([](TeamState& state) {
            for (const auto& mission : state.missions) mission->battleTime = 0;  // no waiting
        });
        GameRequest::EndMissionBattle::RequestData result;
        result.battleSeed = Ask<GameRequest::StartMissionBattle>({Feast, Stage})->battleSeed;
        result.stageRank = rank;
        result.actorIds = {Account()->actors[0]->_id};
        result.actorRaces = {Account()->actors[0]->race};
        return Ask<GameRequest::EndMissionBattle>(result)->mission->usedActorIds;
    };
    EXPECT_TRUE(fight(0).empty());
    EXPECT_EQ(fight(1).size(), 1u);
}

TEST_F(MissionAnswersTest, WhoeverComesLateWinsNoEasyStepsFirst) {
    constexpr int32_t Guest = 5, Easiest = 300050, Goes = 4;
    const auto win = [&](int32_t level) {
        std::vector<int32_t> powers;
        Prepare([&](TeamState& state) {
            // Assigning a fresh record sets all but type and team back to their defaults, so the
            // second call starts from the same point as the first and differs only in the heroes'
            // level.
            for (const auto& mission : state.missions) *mission = {.type = mission->type, .teamId = mission->teamId};
            for (const auto& hero : state.actors) hero->level = level;
            // Powers are reckoned only after the levels are set, because they depend on them.
            for (const auto& hero : state.actors) powers.push_back(ActorSchemaUtil::CalcBattlePower(*hero, 0, 15));
        });
        std::ranges::sort(powers, std::greater());
        GameRequest::EndMissionBattle::RequestData result;
        result.battleSeed = Ask<GameRequest::StartMissionBattle>({Guest, Easiest})->battleSeed;
        result.stageRank = 1;
        result.actorIds = {Account()->actors[0]->_id};
        result.actorRaces = {Account()->actors[0]->race};
        const int32_t open = Ask<GameRequest::EndMissionBattle>(result)->mission->degree;
        // Adds up the four strongest. The smaller of four and the number of heroes keeps the sum
        // from running past the end of a short list.
        return std::pair(open, std::accumulate(powers.begin(), powers.begin() + std::min<ptrdiff_t>(Goes, std::ssize(powers)), 0));
    };
    const auto asks = [](int32_t degree) { return RowOf::Stage(RowOf::Mission(Guest)->GetStageIdByDegree(degree))->suggestedBattlePower; };
    EXPECT_EQ(win(1).first, 1);
    const auto [open, power] = win(200);
    // The open step is the hardest one the four strongest are fit for: it asks for no more than
    // their power, and the next one asks for more.
    EXPECT_GT(open, 2);
    EXPECT_LE(asks(open), power);
    EXPECT_GT(asks(open + 1), power);

    const Ptr<TeamState> account = Account();
    for (const auto& guest : StageRows().FindMissionSetData(MissionSetType::Advent)->missionDatas) {
        const auto own = std::ranges::find(account->missions, guest->missionType, &MissionSchema::type);
        ASSERT_NE(own, account->missions.end());
        EXPECT_EQ((*own)->degree, open) << "the others have heard of it, " << guest->missionType;
    }
}

}  // namespace
}  // namespace game
