#include "content/CdnConfigManager.h"
#include "content/CdnDecryptor.h"
#include "content/CdnSetting.h"
#include "content/StorageUtil.h"
#include "core/FileUtil.h"
#include "engine/object/World.h"
#include "screens/startup/PatchView.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

class PatchViewTest : public ContentFixture {
protected:
    PatchViewTest() {
        ServerSettings::Instance().contentUrl = Url("");
        templates["scene/Patch"] = SceneText("PatchView");
        templates["ui/prefab/PatchView"] = R"({"name":"PatchView","components":[{"type":"PatchView","objPatchInfoRoot":"Sizes",
            "switchByDownloadingLargeSize":{"configs":[{"op":"OnTrue","target":"Film"},{"op":"OnFalse","target":"Game"}]}}],
            "children":[{"name":"Sizes"},{"name":"Film"},{"name":"Game"}]})";
        EXPECT_EQ(Report([](auto callback) { StorageUtil::Init(callback); }), "");
        Open("Patch");
    }
    ~PatchViewTest() override { ServerSettings::Instance().contentUrl = nullptr; }

    /// What there is to pass the time while so many bytes are missing.
    std::string Shown(int32_t bytes, bool offersFilm) {
        const Bytes closed = CdnDecryptor::Encrypt(
            BytesOf(std::string(R"({"select_server":"live","play_music_video_during_patch":)") + (offersFilm ? "true" : "false") +
                    R"(,"server_list":[{"type":"live","region_list":[{"region_id":"kr","country_list":["KR"]}]}]})"));
        files["/live/config/config_100.jx"].body.assign(closed.begin(), closed.end());
        CdnConfigManager::Instance().Cleanup();
        EXPECT_EQ(Report([](auto callback) { CdnConfigManager::Instance().Startup(CdnSetting::BuildConfigUrl(), callback); }), "");

        EXPECT_TRUE(FramesUntil([] { return !ViewLoader::Instance().IsLoading(); }));
        const auto param = std::make_shared<PatchViewParam>();
        CdnBundleInfo& bundle = param->bundleInfosToDownload["a"];
        bundle.bundleName = "a";
        bundle.filePath = "a_1";
        bundle.originalSize = bundle.compressedSize = bytes;
        ViewLoader::Instance().ChangeCurrent(ViewType::PatchView, param, Unasked());
        EXPECT_TRUE(FramesUntil([this, &param] {
            const PatchView* view = app.GetWorld().Find<PatchView>();
            return view && view->Param() == param.get() && view->Object().Find("Sizes")->IsActive();
        }));
        const GameObject& view = app.GetWorld().Find<PatchView>()->Object();
        return std::string(view.Find("Film")->ActiveSelf() ? "film " : "") + (view.Find("Game")->ActiveSelf() ? "game" : "");
    }
};

TEST_F(PatchViewTest, OnlyAVeryLargeDownloadBringsAFilm) {
    EXPECT_EQ(Shown(500'000'999, true), "game");  // whole thousands count
    EXPECT_EQ(Shown(500'001'000, true), "film ");
    EXPECT_EQ(Shown(500'001'000, false), "game");
}

}  // namespace
}  // namespace game
