/*
 * Checks which file LocalServerConfig reads from the content folder when there is none and when
 * there are two, and which of its entries it then uses.
 */
#include "server/LocalServerConfig.h"

#include "content/ContentFiles.h"
#include "tests/content/ContentFixture.h"

namespace game {

using LocalServerConfigTest = ContentFixture;

TEST_F(LocalServerConfigTest, ADevelopersOwnFileGoesFirstAndNamesTheCurrentServers) {
    const String before = std::exchange(ContentFiles::folder, home.string());
    // This failure must not be remembered, since the files written next have to be found by the
    // same call.
    EXPECT_EQ(LocalServerConfig::Instance(), nullptr);
    std::filesystem::create_directories(home);
    WriteFileAtomically((home / "LocalServerConfig.json").string(), R"({"serverInfos":[{"gameServer":{"host":"shared","port":1}}]})");
    WriteFileAtomically((home / "LocalServerConfig_Private.json").string(),
                        R"({"selectedIndex":1,"serverInfos":[{"name":"a"},{"name":"b","gameServer":{"host":"mine","port":7}}]})");
    const LocalServerConfig* config = LocalServerConfig::Instance();
    // Put back before the ASSERT, which leaves the function when it fails.
    ContentFiles::folder = before;
    ASSERT_NE(config, nullptr);
    EXPECT_EQ(config->GameServer().host, "mine");
    EXPECT_EQ(config->GameServer().port, 7);
    // The chosen entry names no chat server, which reads as port 0.
    EXPECT_EQ(config->ChatServer().port, 0);
}

}  // namespace game
