#include "content/CdnBundleDownloader.h"
#include "content/CdnBundleManager.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "content/StorageUtil.h"
#include "content/ViewPatchSelector.h"
#include "data/BalanceManager.h"
#include "sandbox/Sandbox.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"
#include "tools/content/Command.h"
#include "tools/content/cdn/PatchFolder.h"

namespace game {
namespace {

/// The sandbox with the game's own data and a small patch, and a device that has seen neither.
class ContentServerTest : public ContentFixture {
protected:
    ContentServerTest() {
        const std::string content = (home / "content").string();
        std::filesystem::create_directories(content + "/data");
        for (const content::Maker* maker : content::Maker::All())
            if (maker->name == std::string("data")) maker->run("content", content + "/data");
        const std::vector<content::PatchBundle> bundles = {{"text", {{"text/en.json", "[]"}}}, {"model", {{"model/kew.model", "kew"}}}};
        content::WritePatchFolder(content + "/cdn/patch/0001", bundles);
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = content});
        before = ServerSettings::Instance();
        EXPECT_TRUE(ServerSettings::Instance().UseLocalPorts(sandbox->Ports()));
    }
    ~ContentServerTest() override {
        ServerSettings::Instance() = before;
        BalanceManager::Reset();
    }

    std::unique_ptr<Sandbox> sandbox;
    ServerSettings before;
};

TEST_F(ContentServerTest, LeadsAFreshDeviceFromItsSettingsToItsFilesOverABadLine) {
    sandbox->Spoil("patch/0001/list.json.zip2", HttpFault::LoseAnswer, 2);
    sandbox->Spoil("patch/0001/model.zip2", HttpFault::WrongLength);
    ASSERT_TRUE(CdnSetting::UseCdn());

    ASSERT_EQ(Report([](auto callback) { StorageUtil::Init(callback); }), "");
    ASSERT_EQ(Report([](auto callback) { CdnConfigManager::Instance().Startup(CdnSetting::BuildConfigUrl(), callback); }), "");
    ASSERT_TRUE(CdnConfigManager::Instance().SelectDefaultRegion());
    const CdnRegionConfig& region = *CdnConfigManager::Instance().SelectedRegionConfig();
    EXPECT_EQ(region.game_server_port, ServerSettings::Instance().gamePort);

    const String download = StorageUtil::DownloadDir(), original = StorageUtil::OriginalDir();
    ASSERT_EQ(Report([&](auto callback) { CdnBundleManager::Startup(region.patch_url, download, original, callback); }), "");
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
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
