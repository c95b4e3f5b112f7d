/*
 * Runs the patch screen against a local server that hands out a made-up configuration and bundles.
 * The fixture supplies a small scene and prefab; Offer then publishes a configuration, opens the
 * view with a list of missing bundles and returns it once it is ready. The tests read the view's
 * objects to see the pastime, the progress and the sign of a dead line, or listen to what is
 * logged when a patch fails. Settings changed for the whole program are put back afterwards.
 */
#include "content/CdnConfigManager.h"
#include "content/CdnDecryptor.h"
#include "content/CdnExceptionLogger.h"
#include "content/CdnSetting.h"
#include "content/StorageUtil.h"
#include "core/FileUtil.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/startup/PatchView.h"
#include "server/ServerSettings.h"
#include "tests/content/ContentFixture.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Holds the server's address for as long as one test lives and gives the tests a patch view that
// is already showing its sizes.
class PatchViewTest : public ContentFixture {
protected:
    PatchViewTest() {
        // The address has to be set first, as the steps below may already load from it. The
        // destructor takes it back because the settings outlive the fixture.
        ServerSettings::Instance().contentUrl = Url("");
        templates["scene/Patch"] = SceneText("PatchView");
        // The component's fields name children of the same prefab. The switch shows Film for a
        // large download and Game otherwise; Quiet starts hidden, so its appearing means
        // something.
        templates["ui/prefab/PatchView"] = R"({"name":"PatchView","components":[{"type":"PatchView","objPatchInfoRoot":"Sizes",
            "labelPatchProgressPercent":"Percent","stateQuiet":"Quiet",
            "switchByDownloadingLargeSize":{"configs":[{"op":"OnTrue","target":"Film"},{"op":"OnFalse","target":"Game"}]}}],
            "children":[{"name":"Sizes"},{"name":"Film"},{"name":"Game"},{"name":"Quiet","active":false},
                        {"name":"Percent","components":[{"type":"UILabel"}]}]})";
        EXPECT_EQ(Report([](auto callback) { StorageUtil::Init(callback); }), "");
        Open("Patch");
    }
    ~PatchViewTest() override { ServerSettings::Instance().contentUrl = nullptr; }

    /// A view before which these bundles lie, each with so many bytes.
    PatchView& Offer(const std::vector<std::pair<const char*, int32_t>>& bundles, bool offersFilm) {
        // The configuration is served encrypted, and it carries both the film switch and the
        // address under which the bundles lie.
        const Bytes closed = CdnDecryptor::Encrypt(
            BytesOf(std::string(R"({"select_server":"live","play_music_video_during_patch":)") + (offersFilm ? "true" : "false") +
                    R"(,"server_list":[{"type":"live","region_list":[{"region_id":"kr","country_list":["KR"],"patch_url":")" +
                    std::string(Url("/patch/0007").View()) + R"("}]}]})"));
        files["/live/config/config_100.jx"].body.assign(closed.begin(), closed.end());
        // Offer can be called several times in one test. The old configuration has to go before
        // Startup, so that the new one is fetched.
        CdnConfigManager::Instance().Cleanup();
        EXPECT_EQ(Report([](auto callback) { CdnConfigManager::Instance().Startup(CdnSetting::BuildConfigUrl(), callback); }), "");
        EXPECT_TRUE(CdnConfigManager::Instance().SelectRegionByRegionId("kr"));

        // The scene opened in the constructor may still be loading, and the view is changed only
        // after that.
        EXPECT_TRUE(FramesUntil([] { return !ViewLoader::Instance().IsLoading(); }));
        const auto param = std::make_shared<PatchViewParam>();
        for (const auto& [name, bytes] : bundles) {
            CdnBundleInfo& bundle = param->bundleInfosToDownload[name];
            bundle.bundleName = name;
            bundle.filePath = std::string(name) + "_1";
            // Packed and unpacked size are the same here, so a test can give one number for both.
            bundle.originalSize = bundle.compressedSize = bytes;
        }
        ViewLoader::Instance().ChangeCurrent(ViewType::PatchView, param, Unasked());
        // A view from an earlier Offer may still be found in the world. Comparing the parameter's
        // address tells the new view from the old one.
        EXPECT_TRUE(FramesUntil([this, &param] {
            const PatchView* view = app.GetWorld().Find<PatchView>();
            return view && view->Param() == param.get() && view->Object().Find("Sizes")->IsActive();
        }));
        return *app.GetWorld().Find<PatchView>();
    }
    /// What there is to pass the time while so many bytes are missing.
    std::string Shown(int32_t bytes, bool offersFilm) {
        const GameObject& view = Offer({{"a", bytes}}, offersFilm).Object();
        // Asks for each object's own switch. The space after "film" keeps the words apart if both
        // are on, and is part of the expected text.
        return std::string(view.Find("Film")->ActiveSelf() ? "film " : "") + (view.Find("Game")->ActiveSelf() ? "game" : "");
    }
};

TEST_F(PatchViewTest, OnlyAVeryLargeDownloadBringsAFilm) {
    // Cut to whole thousands, 500'000'999 gives 500'000 and 500'001'000 gives 500'001, so these
    // two sizes lie on either side of the limit.
    EXPECT_EQ(Shown(500'000'999, true), "game");  // whole thousands count
    EXPECT_EQ(Shown(500'001'000, true), "film ");
    EXPECT_EQ(Shown(500'001'000, false), "game");
}

TEST_F(PatchViewTest, WhoeverWaitsReadsEachTenthOfAMegabyteAndThatTheLineIsDead) {
    // The raw string needs its own delimiter, since the text holds a bracket followed by a quote,
    // which would end a plain one.
    Localizer::AddTable(R"-({"code.patchview.7": "{0}% ({1:0.0} of {2:0.0} MB)"})-");
    files["/patch/0007/a.zip2"] = {.body = std::string(600'000, 'a'), .fault = HttpFault::StallBody};
    PatchView& view = Offer({{"a", 600'000}, {"b", 60'000'000}}, false);
    view.Confirm();
    const UILabel& percent = *view.Object().Find("Percent")->Get<UILabel>();
    // The stalled body brings half of bundle a: 300'000 of 60'600'000 bytes, which is 0.3 of 60.6
    // with a million bytes to the megabyte, and less than one percent.
    EXPECT_TRUE(FramesUntil([&] { return percent.Text() == "0% (0.3 of 60.6 MB)"; })) << percent.Text().View();
    EXPECT_TRUE(FramesUntil([&] { return view.Object().Find("Quiet")->ActiveSelf(); }));
    Localizer::Clear();
}

TEST_F(PatchViewTest, WhoRunsTheGameLearnsInWhichStepAPatchFailed) {
    std::string told;
    // Port 0 lets the system choose a free one. The handler runs beside the test, so both sides
    // take the lock before they touch the text, and told is declared first so that it outlives the
    // server.
    HttpServer log(0, [&](const HttpCall& call) {
        const std::lock_guard guard(lock);
        told += call.body;
        return HttpAnswer{};
    });
    CdnExceptionLogger::Host = "http://127.0.0.1:" + std::to_string(log.Port());
    // sizeof counts the closing zero too, which makes 13 bytes; with the 47 added below that is
    // 60, the size offered. The length is therefore right, and the failure comes in unpacking.
    constexpr char Begins[] = "\x5d\0\0\x80\0\x3c\0\0\0\0\0\0";  // as 60 packed bytes do
    const struct {
        HttpAnswer container;
        const char* step;
    } cases[] = {
        {{.body = std::string(60, 'x'), .fault = HttpFault::CloseInBody}, R"("step":"patch-downloadbundlefiles")"},
        {{.body = std::string(Begins, sizeof Begins) + std::string(47, 'x')}, R"("step":"patch-decompressbundlefiles")"},
    };
    // The text is not emptied between the cases. Each looks for a step of its own, so an earlier
    // report can't be taken for a later one.
    for (const auto& c : cases) {
        files["/patch/0007/a.zip2"] = c.container;
        Offer({{"a", 60}}, false).Confirm();
        EXPECT_TRUE(FramesUntil([&] {
            const std::lock_guard guard(lock);
            return told.find(c.step) != told.npos;
        })) << c.step
            << " in " << told;
    }
    CdnExceptionLogger::Host = nullptr;
}

}  // namespace
}  // namespace game
