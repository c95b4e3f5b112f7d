/*
 * Tests what the servers keep about a company: battles, receipts, logins and the files beneath
 * them. Ask and Refused speak as the company in teamId, so a test changes sides by changing that
 * string. Where the files themselves are handled, the sandbox is let go first and the state is
 * opened again afterwards.
 */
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
    // The old servers have to be gone before the new ones open the same state folder. With the
    // assignment below alone, the new sandbox would be built while the old one still lived.
    sandbox = nullptr;
    sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = made.string()});
    // The result carries nothing but the seed, which is enough to end a battle as lost. The second
    // try shows that the battle was used up by the first.
    EXPECT_EQ(Refused<EndMissionBattle>(lost), "");
    EXPECT_EQ(Refused<EndMissionBattle>(lost), "Mission_NoBattle");
}

TEST_F(AccountsTest, AReceiptBelongsToItsBuyer) {
    const String buyer = teamId, receipt = Ask<BuyAtStandInStore>({"amber_1"})->receipt;
    teamId = Ask<LoginTeam>({1, "moss", "secret", "", "Moss"})->team->_id;
    // The stranger's attempt must not use up the receipt, as the buyer redeems it right after.
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "Shop_NoReceipt");
    teamId = buyer;
    EXPECT_EQ(Refused<BuyCashShopProduct>({receipt, 0}), "");
}

TEST_F(AccountsTest, WhoeverTypesHisIdWithOtherCapitalsFindsHisCompany) {
    // The login names the present company, so the typed id becomes tied to it and no new one is
    // founded.
    EXPECT_EQ(Ask<LoginTeam>({1, "Fern", "secret", teamId, ""})->team->_id, teamId);
    // A wrong password under other capitals is refused, which shows that the id was recognised; an
    // unknown one could have founded a company.
    EXPECT_EQ(Refused<LoginTeam>({1, "FERN", "a guess", "", ""}), "NotAuthorized");
    EXPECT_NE(Ask<LoginTeam>({2, "Fern", "secret", "", ""})->team->_id, teamId) << "nobody types a guest's ID";
    // Old and new id differ in capitals alone. Tying the new one and then dropping the old one
    // would lose the account.
    Ask<BindTeam>({1, "Fern", "secret", teamId, 1, "FERN", "secret"});
    EXPECT_EQ(Ask<LoginTeam>({1, "fern", "secret", "", ""})->team->_id, teamId) << "it went from one to the other, which is the same";
}

TEST_F(AccountsTest, AnAccountThatCantBeReadIsKeptAndNoNewPlayers) {
    const LogCapture log;
    // The text breaks off after "gold":, so it can't be parsed.
    sandbox->GetAccounts().Save(*Account()->team, R"({"team":{"gold":)", {});
    const String damaged = std::exchange(teamId, Empty);
    EXPECT_EQ(Refused<LoginTeam>({1, "fern", "secret", "", "Fern"}), "StandIn_AccountDamaged");
    // The refused login must leave the damaged text as it was, for somebody to mend.
    EXPECT_EQ(sandbox->GetAccounts().LoadText(damaged), R"({"team":{"gold":)");
    // Both texts are whole JSON, yet they hold a number where a hero should be, and the first
    // lacks the company's id as well.
    for (const std::string& rest :
         {std::string(R"({"team":{},"actors":[0]})"), R"({"team":{"_id":")" + std::string(damaged) + R"("},"actors":[0]})"})
        EXPECT_FALSE(Accounts::Read(damaged, rest)) << rest;
    EXPECT_TRUE(log.Has("can't be read"));
}

/// Each file of the servers is damaged in each way. Then the company is there as before, or the servers don't start and say why.
TEST_F(AccountsTest, ServersWhoseAccountsAreLostDontBeginAnew) {
    const std::filesystem::path state = home / "state", whole = home / "whole";
    const std::string before = sandbox->GetAccounts().LoadText(teamId);
    // The servers must let go of their files before the folder is renamed.
    sandbox = nullptr;
    std::filesystem::rename(state, whole);
    const struct {
        const char* name;
        void (*damage)(const std::filesystem::path& file);
    } ways[] = {
        {"gone", [](const auto& file) { std::filesystem::remove(file); }},
        {"empty", [](const auto& file) { std::filesystem::resize_file(file, 0); }},
        {"half", [](const auto& file) { std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2); }},
        {"zeros", [](const auto& file) { WriteFileAtomically(file, std::string(std::filesystem::file_size(file), '\0')); }},
    };
    int lost = 0;
    for (const auto& entry : std::filesystem::directory_iterator(whole))
        for (const auto& way : ways) {
            // Each round starts from a fresh copy, so that one file at a time is damaged and in
            // one way.
            std::filesystem::remove_all(state);
            std::filesystem::copy(whole, state);
            way.damage(state / entry.path().filename());
            std::string said;
            try {
                // If the accounts open at all, they must hold the same text as before; an empty
                // new company would fail here.
                EXPECT_EQ(Accounts(state.string()).LoadText(teamId), before) << entry.path() << " " << way.name;
            } catch (const std::exception& error) {
                said = error.what();
                ++lost;
            }
            const bool isLost = entry.path().filename() == "accounts.db";
            EXPECT_EQ(said.find("Put a copy") != said.npos, isLost) << entry.path() << " " << way.name << ": " << said;
        }
    // One file that can't be replaced, damaged in four ways. The number also fails if accounts.db
    // is missing from the folder, which the loop wouldn't notice.
    EXPECT_EQ(lost, 4);
}

}  // namespace
}  // namespace game
