#include "core/TimeUtil.h"
#include "data/GameType.h"
#include "data/PvpRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RoadNames.h"
#include "sandbox/chat/Silence.h"
#include "sandbox/live/LiveServer.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/ChatRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/ShopRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// What players have tried who speak the protocol.
class LiarsTest : public ServerFixture {
protected:
    String Found(const char* account, const String& name) {
        return FromJson<LoginTeam::ResponseData>(
                   sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, account, "secret", "", name})))
            ->team->_id;
    }
    String NameOf(const String& team) const { return sandbox->GetAccounts().Load(team)->team->name; }
};

TEST_F(LiarsTest, NobodyIsCalledLikeSomebodyElse) {
    const String neighbour = Neighbours::All()[0]->name;
    const struct {
        String name;
        const char* verdict;
    } cases[] = {{"Moss", "ok"},
                 {"등불 아홉", "ok"},
                 {"fern", "used"},
                 {"Operator", "used"},
                 {neighbour, "used"},
                 {RoadNames::InKorean(neighbour), "used"},
                 {"", "invalid"},
                 {"Fern#1234", "invalid"},
                 {"Fern ", "invalid"},
                 {"Fe\u200Brn", "invalid"},
                 {"\u202Enref", "invalid"},
                 {"seventeen letters", "invalid"}};
    for (const auto& c : cases) EXPECT_EQ(Ask<VerifyTeamName>({c.name})->result, c.verdict) << c.name;
    EXPECT_TRUE(NameOf(Found("liar", "Operator")).starts_with("Lamplighter")) << "whoever founds a company gets a free name";
    EXPECT_EQ(NameOf(Found("another", "")), "Lamplighter 2");
    EXPECT_EQ(Refused<ChangeTeamCountry>({std::string(900, 'x')}), "BadRequest");
}

TEST_F(LiarsTest, ThreeNewCompaniesSilenceNobody) {
    const String victim = std::exchange(teamId, Empty);
    const auto isSilenced = [&] { return Silence::Of(sandbox->GetAccounts(), victim, TimeUtil::GetCurrentServerTick()).end != 0; };
    for (const bool haveComeFar : {false, true})
        for (const char* account : {"a", "b", "c"}) {
            EXPECT_FALSE(isSilenced());
            teamId = Found(account, "");
            if (haveComeFar) WinBattles(5);
            Ask<ChatReport>({victim});
        }
    EXPECT_TRUE(isSilenced());
    EXPECT_EQ(Refused<ChatReport>({"nobody"}), "BadRequest");
}

TEST_F(LiarsTest, WhoeverIsFullOfFriendsGetsNoMore) {
    const String asking = Found("moss", "Moss");
    Prepare([](TeamState& state) {
        for (int i = 0; i < 30; ++i) {
            state.team->inviters.push_back(std::make_shared<FriendSchema>());
            state.team->inviters.back()->id = std::to_string(i);
        }
    });
    const String full = std::exchange(teamId, asking);
    EXPECT_EQ(Refused<InviteFriend>({full}), "Friend_TheyAreFullOfFriends");
}

TEST_F(LiarsTest, ASignInElsewhereEndsTheOldKey) {
    const String key = sandbox->Live().NewKey(teamId);
    EXPECT_TRUE(sandbox->Live().Opens(teamId, key.View()));
    Ask<LoginTeam>({1, "fern", "secret", "", ""});
    EXPECT_FALSE(sandbox->Live().Opens(teamId, key.View()));
}

TEST_F(LiarsTest, NoGreatBossWaitsForWhoeverHasJustBegun) {
    constexpr int32_t Season = 1, Hardest = 10;
    for (int32_t difficulty = 1; difficulty <= Hardest; ++difficulty) {
        const int32_t type = GameType::Make(GameCategoryType::WorldBoss, Season, difficulty);
        EXPECT_EQ(Refused<StartArenaBattle>({type, false, true, 1, Empty}), "Arena_NotPossible") << difficulty;
    }
}

TEST_F(LiarsTest, StrangersGetNothingThatIsForBuilders) {
    sandbox = nullptr;
    sandbox =
        std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .forStrangers = true});
    EXPECT_EQ(Refused<BuyAtStandInStore>({"amber_1"}), "Shop_Closed");
    EXPECT_LT(sandbox->GetAccounts().Load(Found("workbench", ""))->team->level, 10);
}

}  // namespace
}  // namespace game
