/*
 * Serves an encrypted and a damaged word list from the test's own web server and checks that a
 * fetch replaces the first and leaves the other as it was.
 */
#include "content/WordLists.h"

#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

class WordListsTest : public ContentFixture {
protected:
    WordListsTest() {
        ServerSettings::Instance().contentUrl = Url("");
        // The lists are static. Old words left here would end the wait for the fetched ones at
        // once.
        WordLists::banned = Empty;  // others have signed in before
    }
    ~WordListsTest() override {
        ServerSettings::Instance() = before;
        WordLists::banned = WordLists::allowed = Empty;
    }
    // Members are set before the constructor's body runs, so this copy still has the settings from
    // before the address was changed.
    const ServerSettings before = ServerSettings::Instance();
};

TEST_F(WordListsTest, TheRegionsListsAreFetchedAndDamagedOnesLeaveTheOld) {
    const Bytes closed = CdnDecryptor::Encrypt(BytesOf("mumble\ngrumble"));
    const std::string folder = "/text-by-region/" + CdnSetting::regionId;
    files[folder + "/BannedWords.bytes"] = {200, std::string(closed.begin(), closed.end())};
    files[folder + "/WhiteWords.bytes"] = {200, "#xcrypt:and nothing more"};
    WordLists::allowed = "humble";
    WordLists::Fetch();
    ASSERT_TRUE(FramesUntil([] { return !WordLists::banned.empty(); }));
    ASSERT_TRUE(FramesUntil([&] { return Asked("GET " + folder + "/WhiteWords.bytes") == 1; }));
    // The request has been seen, but its answer may still be on the way. Without these frames the
    // last check could pass before the damaged list was even looked at.
    for (int i = 0; i < 50; ++i) app.Frame(0.1f);
    EXPECT_EQ(WordLists::banned, "mumble\ngrumble");
    EXPECT_EQ(WordLists::allowed, "humble");
}

}  // namespace
}  // namespace game
