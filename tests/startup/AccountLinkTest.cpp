/*
 * Plays a guest who links the team to a Google account, first refused by the sandbox server and
 * then accepted. The saved sign-in kind and the server's own table of accounts are compared after
 * each try.
 */
#include "core/GlobalSaveData.h"
#include "data/TeamRecords.h"
#include "platform/Auth.h"
#include "platform/PlatformPlugin.h"
#include "screens/option/UIOption.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

using AuthType = SDK::Auth::AuthType;

// Signs in at once as "ann" and without an error, so the outcome of a link depends on the server
// alone.
struct Company : PlatformPlugin {
    bool HasSignIn(ChannelType channel) override { return channel == ChannelType::Google; }
    void SignIn(ChannelType, Func<void(const ChannelSignInResult&)> answer) override { answer({"ann", "token", nullptr}); }
};

class AccountLinkTest : public RoadFixture {
protected:
    AccountLinkTest() {
        PlatformPlugin::Use(std::make_shared<Company>());
        SDK::Auth::SignOut(AuthType::Guest);  // of a test before
    }
    ~AccountLinkTest() override { PlatformPlugin::Use(nullptr); }

    // Expects the choice of accounts to be open already. After the refusal it is there again, so
    // the second try needn't go through the options.
    std::string LinkToGoogle() {
        return Do(R"(
            wait "Link which account?"
            tap "Google"
            gone "Google" 300)");
    }
    AuthType SavedKind() { return AuthType(GlobalSaveData::Instance().AuthType()); }
    String TeamOf(AuthType kind, const String& id) { return sandbox->GetAccounts().TeamOf(int32_t(kind), id); }
};

}  // namespace

TEST_F(AccountLinkTest, AGuestsTeamMovesToAnAccountThatOutlivesTheDevice) {
    GoToCampAsNewGuest(true);
    ASSERT_FALSE(HasFailure());
    // Both are read before anything is linked, as the later checks look up the guest's old id.
    const String team = Team()._id, guest = GlobalSaveData::Instance().GuestAuthId();
    UIOption::Show({});
    ASSERT_EQ(Do("wait \"Link another account\"\n sleep 1\n tap \"Link another account\""), "");

    // The server doesn't trust that company: nothing moves.
    ASSERT_EQ(Do(R"(
        wait "Link which account?"
        tap "Google"
        wait "Nothing has changed"
        tap "OK"
        gone "Nothing has changed")"),
              "");
    EXPECT_EQ(SavedKind(), AuthType::Guest);
    EXPECT_EQ(TeamOf(AuthType::Guest, guest), team);

    // From now on the server accepts proof from Google.
    sandbox->GetAccounts().provable.insert(int32_t(AuthType::Google));
    ASSERT_EQ(LinkToGoogle(), "");
    EXPECT_EQ(SavedKind(), AuthType::Google);
    EXPECT_EQ(TeamOf(AuthType::Google, "ann"), team);
    // The link moves the team and doesn't copy it: the guest's id leads to no team any more.
    EXPECT_EQ(TeamOf(AuthType::Guest, guest), "");
    EXPECT_EQ(Team()._id, team) << "who plays goes on playing";
}

}  // namespace game
