/*
 * Plays a fresh device that fetches its settings, picks a region, compares its files with the
 * patch and downloads what is missing. Every step needs the one before: the region comes from the
 * settings, and the patch's address from the region. Report waits for a step's callback and
 * returns its error, so an empty text means success.
 */
#include "content/CdnBundleDownloader.h"
#include "content/CdnBundleManager.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "content/StorageUtil.h"
#include "content/ViewPatchSelector.h"
#include "core/TimeUtil.h"
#include "tests/sandbox/SandboxFixture.h"
#include "text/TimeFormatter.h"
#include "tools/content/cdn/PatchFolder.h"

namespace game {
namespace {

/// With a small patch to give away.
class ContentServerTest : public SandboxFixture {
protected:
    ContentServerTest() {
        // Two small bundles of one file each; they have to be in the content folder before Start.
        const std::vector<content::PatchBundle> bundles = {{"text", {{"text/en.json", "[]"}}}, {"model", {{"model/kew.model", "kew"}}}};
        content::WritePatchFolder(content + "/cdn/patch/0001", bundles);
        Start();
    }
};

TEST_F(ContentServerTest, LeadsAFreshDeviceFromItsSettingsToItsFilesOverABadLine) {
    // The list's answer is lost twice and a bundle once comes with a wrong length. The steps below
    // must still end without an error.
    sandbox->Spoil("patch/0001/list.json.zip2", HttpFault::LoseAnswer, 2);
    sandbox->Spoil("patch/0001/model.zip2", HttpFault::WrongLength);
    ASSERT_TRUE(CdnSetting::UseCdn());

    ASSERT_EQ(Report([](auto callback) { StorageUtil::Init(callback); }), "");
    ASSERT_EQ(Report([](auto callback) { CdnConfigManager::Instance().Startup(CdnSetting::BuildConfigUrl(), callback); }), "");
    ASSERT_TRUE(CdnConfigManager::Instance().SelectDefaultRegion());
    const CdnRegionConfig& region = *CdnConfigManager::Instance().SelectedRegionConfig();
    EXPECT_EQ(region.game_server_port, ServerSettings::Instance().gamePort);
    // The server's offset is in milliseconds, and 3,600,000 of them make an hour.
    EXPECT_EQ(TimeFormatter::GetUTCOffsetByTimeZone(region.timezone), TimeUtil::ServerTimeZoneOffset() / 3600000) << region.timezone;

    const String download = StorageUtil::DownloadDir(), original = StorageUtil::OriginalDir();
    ASSERT_EQ(Report([&](auto callback) { CdnBundleManager::Startup(region.patch_url, download, original, callback); }), "");
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    // The callback is handed on to Download, so Report waits for the files themselves and not just
    // for the list of what is missing.
    ASSERT_EQ(Report([&](auto callback) {
        ViewPatchSelector::BuildBundleInfosToDownload([&](const Exception&, const auto& missing) {
            List<CdnBundleInfo> bundles;
            for (const auto& [name, info] : missing) bundles.push_back(info);
            downloader.Download(region.patch_type, region.patch_url, download, original, bundles, callback);
        });
    }),
              "");
    EXPECT_EQ(ContentFiles::Read("model/kew.model"), "kew");
}

}  // namespace
}  // namespace game
