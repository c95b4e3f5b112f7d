#include "data/MissionRecords.h"
#include "server/requests/MissionRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using MissionAnswersTest = ServerFixture;

TEST_F(MissionAnswersTest, HeroesOfAFeastRestOnceTheyHaveWon) {
    constexpr int32_t Feast = 5, Stage = 300050;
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

}  // namespace
}  // namespace game
