#include "data/MissionRecords.h"
#include "engine/base/Log.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

using AccountsTest = ServerFixture;

TEST_F(AccountsTest, ABattleOutlivesARestartOfTheServers) {
    EndMissionBattle::RequestData lost;
    lost.battleSeed = Ask<StartMissionBattle>({2, 300023})->battleSeed;
    sandbox = nullptr;
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
    EXPECT_EQ(Refused<EndMissionBattle>(lost), "");
    EXPECT_EQ(Refused<EndMissionBattle>(lost), "Mission_NoBattle");
}

TEST_F(AccountsTest, AReceiptBelongsToItsBuyer) {
    const String buyer = teamId, receipt = Ask<BuyAtStandInStore>({"amber_1"})->receipt;
    teamId = Ask<LoginTeam>({1, "moss", "secret", "", "Moss"})->team->_id;
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "Shop_NoReceipt");
    teamId = buyer;
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "");
}

TEST_F(AccountsTest, AnAccountThatCantBeReadIsKeptAndNoNewPlayers) {
    const LogCapture log;
    sandbox->GetAccounts().Save(*Account()->team, R"({"team":{"gold":)", {});
    const String damaged = std::exchange(teamId, Empty);
    EXPECT_EQ(Refused<LoginTeam>({1, "fern", "secret", "", "Fern"}), "StandIn_AccountDamaged");
    EXPECT_EQ(sandbox->GetAccounts().LoadText(damaged), R"({"team":{"gold":)");
    EXPECT_TRUE(log.Has("can't be read"));
}

}  // namespace
}  // namespace game
