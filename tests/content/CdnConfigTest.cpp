/*
 * Checks how CDN settings are read, queried, loaded and turned into addresses. The parsing tests
 * build JSON text in memory and ask the resulting config directly. The manager tests go the whole
 * way: a file is laid on a local HTTP server, the manager fetches and opens it, and the test then
 * chooses a region. The manager, the server settings and the language are shared by the whole
 * process, so the manager is cleaned up before each load and the settings are changed again when a
 * test is done.
 */
#include "content/CdnConfig.h"

#include "content/CdnConfigManager.h"
#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "engine/json/Json.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

// `top` is pasted in front of `select_server`, so it must be empty or end with a comma. The
// regions go into the "live" server only; since the selection is written "LIVE", a config that has
// any regions also shows that case doesn't matter there.
Ptr<const CdnConfig> Parse(const std::string& top, const std::string& regions = R"({"region_id":"kr","country_list":["KR"]})") {
    const Ptr<const Json> json =
        Json::Parse("{" + top + R"("select_server":"LIVE","server_list":[{"type":"test","region_list":[]},{"type":"live","region_list":[)" +
                    regions + "]}]}");
    return CdnConfig::ParseCdnConfig(*json);
}

TEST(CdnConfigTest, TakesNumbersAndTextsAsHandsWriteThem) {
    const auto config = Parse(R"("server_connect_timeout":-1,"server_timeout":"12","ping_factor":2,)",
                              R"({"region_id":5,"country_list":["KR"],"entry_server_port":"10000","patch_type":2.5,"is_default":"true"},
                                 {"region_id":"ja","country_list":["JP","kr"],"has_required_update":1,"is_default":true,"patch_type":3.5})");
    // A negative timeout gives way to 10, while the text "12" below counts as the number 12.
    EXPECT_EQ(config->ServerConnectTimeout(), 10);
    EXPECT_EQ(config->ServerTimeout(), 12);
    EXPECT_EQ(config->PingFactor(), 2);
    // The text doesn't have this setting, so this is its default.
    EXPECT_TRUE(config->PlayMusicVideoDuringPatch());
    // Both are references into the config's own list, and the checks below compare addresses, so
    // the config must outlive them.
    const CdnRegionConfig &first = config->region_list[0], &second = config->region_list[1];
    EXPECT_EQ(first.region_id, "5");
    EXPECT_EQ(first.entry_server_port, 10000);
    EXPECT_EQ(first.patch_type, 2) << "halves go to the even neighbour";
    EXPECT_EQ(second.patch_type, 4);
    EXPECT_TRUE(second.has_required_update);
    EXPECT_EQ(config->GetDefaultConfigRegion(), &second) << "the last one marked";
    EXPECT_EQ(config->FindConfigRegionByRegionId("JA"), &second);
    // Both regions list this country, as "KR" and as "kr"; the first in the list wins.
    EXPECT_EQ(config->FindConfigRegionByCountryCode("KR"), &first);
    EXPECT_EQ(config->FindConfigRegionByCountryCode("FR"), nullptr);
    EXPECT_EQ(Parse("")->GetDefaultConfigRegion()->region_id, "kr") << "none is marked";
}

TEST(CdnConfigTest, RefusesWhatCantBeMeant) {
    // Maintenance without an end time and messages is refused, but the same text with `false`
    // needs neither.
    EXPECT_THROW(Parse(R"("maintenance":true,)"), std::runtime_error);
    EXPECT_NO_THROW(Parse(R"("maintenance":false,)"));
    EXPECT_THROW(Parse(R"("server_timeout":"soon",)"), std::runtime_error);
    EXPECT_THROW(Parse("", R"({"region_id":"kr"})"), std::runtime_error);
    EXPECT_THROW(Parse("", R"({"country_list":[],"entry_server_port":99999999999})"), std::runtime_error);
    // The selection "x" names none of the listed servers, whose only type is "y".
    EXPECT_THROW(CdnConfig::ParseCdnConfig(*Json::Parse(R"({"select_server":"x","server_list":[{"type":"y","region_list":[]}]})")),
                 std::runtime_error);
}

TEST(CdnConfigTest, MaintenanceIsToldInThePlayersLanguageOrInEnglish) {
    const auto message = [](const std::string& list, const char* language) {
        return Parse(R"("maintenance":true,"maintenance_endtime":1700000000000,"maintenance_msg_list":[)" + list + "],")
            ->GetMaintenanceMsg(language);
    };
    const std::string en = R"({"language":"en","msg":"Back soon"})", ja = R"({"language":"ja","msg":"すぐに"})";
    EXPECT_EQ(message(en + "," + ja, "ja"), "すぐに");
    EXPECT_EQ(message(en, "ja"), "Back soon");
    // With neither the asked language nor English in the list, a built-in text is told.
    EXPECT_EQ(message(R"({"language":"ko","msg":"곧"})", "ja"), "Under maintenance...");
}

class CdnConfigManagerTest : public ContentFixture {
protected:
    // An empty path leaves just the address and port of the fixture's server, so the addresses
    // built from it lead there.
    CdnConfigManagerTest() { ServerSettings::Instance().contentUrl = Url(""); }
    ~CdnConfigManagerTest() override { ServerSettings::Instance().contentUrl = nullptr; }
    std::string Load() {
        // Without this a second load in one test would meet what the first one left behind.
        CdnConfigManager::Instance().Cleanup();
        return Report([](auto callback) { CdnConfigManager::Instance().Startup(CdnSetting::BuildConfigUrl(), callback); });
    }
};

TEST_F(CdnConfigManagerTest, OpensTheClosedFileAndKeepsTheChosenRegion) {
    const std::string text =
        R"({"select_server":"live","server_list":[{"type":"live","region_list":[{"region_id":"kr","country_list":["KR"]}]}]})";
    const Bytes closed = CdnDecryptor::Encrypt(BytesOf(text));
    // A reference into the map, so later changes to `file` are what the server hands out at the
    // next load.
    HttpAnswer& file = files["/live/config/config_100.jx"];
    file.body.assign(closed.begin(), closed.end());
    CdnConfigManager& manager = CdnConfigManager::Instance();
    ASSERT_EQ(Load(), "");
    // A region that isn't in the list is refused and leaves nothing selected.
    EXPECT_FALSE(manager.SelectRegionByRegionId("ja"));
    EXPECT_EQ(manager.SelectedRegionConfig(), nullptr);
    EXPECT_TRUE(manager.SelectRegionByCountryCode("kr"));
    EXPECT_EQ(manager.SelectedRegionConfig()->region_id, "kr");

    // Byte 10 lies behind the eight bytes of the mark, so the change hits what is checked.
    file.body[10] ^= 1;
    EXPECT_EQ(Load(), "runtime_error: the configuration is damaged");
    // A failed load counts as loaded too, so callers must look at the config itself, which is
    // null, before using it.
    EXPECT_TRUE(manager.IsLoaded());
    EXPECT_EQ(manager.Config(), nullptr);
    EXPECT_FALSE(manager.SelectDefaultRegion());
    // Eight bytes of mark and forty of filling make the 48 that the message ends with.
    file.body = "#xcrypt:" + std::string(40, 'x');
    EXPECT_TRUE(Load().ends_with("(48)")) << "its length tells whether it was a file at all";
}

TEST(CdnSettingTest, AddressesFollowLanguageOrRegion) {
    ServerSettings::Instance().contentUrl = "http://cdn";
    CdnSetting::languageCode = "en";
    CdnSetting::regionId = "kr";
    EXPECT_EQ(CdnSetting::BuildCdnImageUrl(1, "banner/[os]/a.png"), "http://cdn/images/en/banner/aos/a.png");
    EXPECT_EQ(CdnSetting::BuildTextUrl("BannedWords.bytes"), "http://cdn/text-by-region/kr/BannedWords.bytes");
    EXPECT_EQ(CdnSetting::BuildTermsUrl("privacy.bytes"), "http://cdn/terms-by-lang/en/privacy.bytes");
    EXPECT_EQ(CdnSetting::BuildVideoUrl("s3intro_wide.mp4"), "http://cdn/video/en/s3intro_wide.mp4");
    // Only the file name is taken from the address; the language becomes a folder and the ending
    // becomes .mp4, whatever it was.
    EXPECT_EQ(CdnVideoUtil::GetVideoFilePath("http://cdn/v/intro.webm", "ja", "/d/video/"), "/d/video/ja/intro.mp4");
    ServerSettings::Instance().contentUrl = nullptr;
    EXPECT_FALSE(CdnSetting::UseCdn());
    // The language is static and outlives this test, so it is set for those that follow.
    CdnSetting::languageCode = "kr";
}

}  // namespace
}  // namespace game
