#include <algorithm>

#include "data/InnRecords.h"
#include "data/RewardRecords.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/InnRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

class RoadAnswersTest : public ServerFixture {};

/// Kew's first cheer lasts ten battles, makes a tenth more of the buttons, and brings something besides with the fifth and the tenth.
TEST_F(RoadAnswersTest, CheersPayForAsManyBattlesAsTheyLast) {
    constexpr int32_t DryPost = 101, Stage = 101010, Cheer = 1;
    const auto win = [&] {
        const auto begun = Ask<GameRequest::StartAdventureBattle>({DryPost, Stage});
        GameRequest::EndAdventureBattle::RequestData end;
        end.battleSeed = begun->battleSeed;
        end.stageRank = 1;
        return Ask<GameRequest::EndAdventureBattle>(end);
    };
    const auto bonuses = [](const auto& answer) {
        return std::ranges::count_if(answer->rewards,
                                     [](const auto& reward) { return reward->tag == int32_t(GameResourceTag::RozoBonusReward); });
    };
    EXPECT_EQ(bonuses(win()), 0);
    Ask<GameRequest::UseRozoSupport>({Cheer});
    for (int battle = 1; battle <= 11; ++battle) {
        EXPECT_EQ(bonuses(win()) > 0, battle == 5 || battle == 10) << battle;
        EXPECT_EQ(Account()->support->applyCnt, std::min(battle, 10)) << "and no eleventh";
    }
    EXPECT_FALSE(Account()->support->histories.empty());
}

}  // namespace
}  // namespace game
