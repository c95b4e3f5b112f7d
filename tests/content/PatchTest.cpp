/*
 * Runs the whole patch process against a local server: the list is fetched, the missing bundles
 * are worked out, downloaded, unpacked and then read as assets. The fixture writes a real patch
 * folder, hands its files out over HTTP and gives each test a device with empty folders. A test
 * calls `Startup` first, since what is missing is worked out from the list that it loads, and then
 * `Patch`. Later tests damage files on either side, break or stall the line, or abort, and check
 * that another run fetches only what is needed. The last ones check the rules for addresses, lists
 * and voices without a download.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "content/AssetBundle.h"
#include "content/CdnBundleDownloader.h"
#include "content/CdnBundleManager.h"
#include "content/CdnBundleTools.h"
#include "content/ContentFiles.h"
#include "content/StorageUtil.h"
#include "content/ViewPatchSelector.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Log.h"
#include "tests/BadLine.h"
#include "tests/content/ContentFixture.h"
#include "tools/content/cdn/PatchFolder.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Step = CdnBundleDownloader::Step;

/// A server with one patch, and a device that has its folders.
class PatchTest : public ContentFixture {
protected:
    // The storage folders must be set up before any test asks for their paths. "ui/prefab" names
    // the two other bundles as its dependencies, and the sizes differ enough for progress to tell
    // them apart.
    PatchTest() {
        EXPECT_EQ(Report([](auto callback) { StorageUtil::Init(callback); }), "");
        Publish({
            {"text", {{"text/en.json", std::string(5000, 'e')}}},
            {"ui/prefab", {{"ui/prefab/Camp.json", "camp"}, {"ui/prefab/Top.Bar.json", "bar"}}, {"ui/atlas", "text"}},
            {"ui/atlas", {{"ui/atlas/a.png", std::string(20000, 'a')}}},
        });
    }

    // The files are copied into memory, so tests spoil the answers in `files`, not the folder. A
    // second call replaces answers of the same name and leaves the others, but the list that is
    // served is the new one.
    void Publish(const std::vector<content::PatchBundle>& bundles) {
        const std::string folder = (home / "server").string();
        content::WritePatchFolder(folder, bundles);
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files["/patch/0007/" + fs::relative(entry.path(), folder).string()] = {200, ReadFile(entry.path().string()).value()};
    }

    // Set before the constructor's body runs, so it holds the value from before the test; the
    // destructor puts it back for the tests that follow.
    const String folderBefore = ContentFiles::folder;
    ~PatchTest() override { ContentFiles::folder = folderBefore; }

    // Cleaning up first makes this a new start of the app: the list is loaded again, while the
    // files on the device stay.
    std::string Startup() {
        CdnBundleManager::Cleanup();
        return Report([this](auto callback) {
            CdnBundleManager::Startup(Url("/patch/0007"), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(), callback);
        });
    }
    // The callback fills a local list, so this relies on being called back before the function
    // returns.
    List<CdnBundleInfo> Missing() {
        List<CdnBundleInfo> missing = Empty;
        ViewPatchSelector::BuildBundleInfosToDownload([&](const Exception& exception, const auto& bundles) {
            EXPECT_FALSE(exception);
            for (const auto& [name, info] : bundles) missing.push_back(info);
        });
        return missing;
    }
    // Asks for what is missing at the moment of the call, so a second run gets only what the first
    // didn't bring. A downloader that has run before needs `Reset` first.
    std::string Patch(CdnBundleDownloader& downloader, int type = 1) {
        return Report([&](auto callback) {
            downloader.Download(type, Url("/patch/0007"), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(), Missing(), callback);
        });
    }
    // Where an unpacked bundle lies, or "" when the loaded list doesn't have it. The path holds
    // the hash as well as the name, so tests can't write it down themselves.
    static String Ready(const char* bundle) {
        for (const CdnBundleInfo& info : CdnBundleManager::BundleInfos())
            if (info.bundleName == bundle) return StorageUtil::OriginalDir() + info.filePath;
        return "";
    }
    static size_t FilesIn(const String& folder) { return DirectoryFiles::GetFiles(folder, "*", true).size(); }
};

TEST_F(PatchTest, AFreshDeviceGetsEverythingOnceAndReadsIt) {
    ASSERT_EQ(Startup(), "");
    EXPECT_EQ(*CdnBundleManager::GetDependencies("ui/prefab"), (List<String>{"ui/atlas", "text"}));
    // The manifest itself has no entry, and that is null, not an empty list.
    EXPECT_EQ(CdnBundleManager::GetDependencies("Android"), nullptr);
    // The manifest isn't among them, since `Startup` has brought it already.
    EXPECT_EQ(Missing().size(), 3u);

    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    ASSERT_EQ(Patch(downloader), "");
    EXPECT_EQ(downloader.CurStep(), Step::Success);
    EXPECT_GT(downloader.MaxDownloadProgress(), 0);
    EXPECT_EQ(downloader.DownloadProgressRate(), 1);
    EXPECT_EQ(downloader.DecompressProgressRate(), 1);
    // Each container goes once it is unpacked.
    EXPECT_EQ(FilesIn(StorageUtil::DownloadDir()), 0u);
    EXPECT_EQ(Missing().size(), 0u);

    // Assets are found in any case, by bare name or by whole path. Only the last ending may be
    // left out: "top.bar" finds Top.Bar.json, but "top" doesn't.
    EXPECT_EQ(CdnBundleManager::LoadAsset("ui/prefab", "CAMP"), "camp");
    EXPECT_EQ(CdnBundleManager::LoadAsset("ui/prefab", "top.bar"), "bar");
    EXPECT_EQ(CdnBundleManager::LoadAsset("ui/prefab", "ui/prefab/top.bar.json"), "bar");
    EXPECT_EQ(CdnBundleManager::LoadAsset("ui/prefab", "top"), std::nullopt);
    EXPECT_EQ(CdnBundleManager::LoadAsset("none", "camp"), std::nullopt);
    EXPECT_EQ(ContentFiles::Read("ui/prefab/Camp.json"), "camp");
    // A path that climbs out of the content folder gives nothing.
    EXPECT_EQ(ContentFiles::Read("../server/list.json.zip2"), std::nullopt);

    const int asked = int(order.size());
    ASSERT_EQ(Startup(), "");
    EXPECT_EQ(int(order.size()), asked + 1) << "only the list is asked for again";
}

TEST_F(PatchTest, AWebServerWithAUserOfItsOwnMayReadWhatItHandsOut) {
    const fs::path folder = home / "handed out";
    const auto bundle = [&](const char* text) { return content::PatchBundle{"text", {{"text/en.json", text}}}; };
    // The mask belongs to the whole process, so it is fixed here to make 0755 and 0644 the
    // expected rights, and put back at the end.
    const mode_t before = ::umask(022);
    // The second round writes the same text over files that were closed to others, so the rights
    // must be mended even where the content hasn't changed. The third changes the content too.
    for (const char* text : {"once", "once", "changed"}) {
        content::WritePatchFolder(folder.string(), std::vector{bundle(text)});
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            EXPECT_EQ(entry.status().permissions(), fs::perms(entry.is_directory() ? 0755 : 0644)) << entry.path();
            if (entry.is_regular_file()) fs::permissions(entry.path(), fs::perms(0600));  // as earlier versions wrote them
        }
    }
    ::umask(before);
}

/// A line that breaks costs what was on its way: no tune waits for another.
TEST_F(PatchTest, LargeFoldersLieInManyBundlesAndReadAsOne) {
    // Each tune and each ambience has a bundle of its own, while the small interface sounds share
    // one. Posters and item pictures are split by first letter, and after "Tex_" by the letter
    // that follows. Files right in a folder go into the folder's bundle, and those in no folder
    // into "root".
    const struct {
        const char *path, *bundle;
    } cases[] = {{"sound/amb_rain.ogg", "sound/amb_rain"}, {"sound/bgm_battle_dark.ogg", "sound/bgm_battle_dark"},
                 {"sound/ui_pay.ogg", "sound/ui"},         {"sound/ui_tap.ogg", "sound/ui"},
                 {"poster/Tea.jpg", "poster/T"},           {"picture/item/tea.png", "picture/item/t"},
                 {"picture/tea.png", "picture"},           {"guide.json", "root"},
                 {"poster/Tex_Raid_1.jpg", "poster/Tex_R"}};
    std::map<std::string, content::PatchBundle> bundles;
    for (const auto& [path, bundle] : cases) {
        EXPECT_EQ(ContentFiles::BundleOf(path), bundle);
        bundles[bundle].name = bundle;
        // Each file holds its own path, so reading it back shows that the right one was found.
        bundles[bundle].assets.push_back({path, path});
    }
    std::vector<content::PatchBundle> all;
    for (const auto& [name, bundle] : bundles) all.push_back(bundle);
    Publish(all);
    ASSERT_EQ(Startup(), "");
    ASSERT_EQ(Patch(CdnBundleDownloader::Create(nullptr)), "");
    for (const auto& [path, bundle] : cases) EXPECT_EQ(ContentFiles::Read(path), path);
    // With a folder that doesn't exist, the names can come only from the bundles.
    ContentFiles::folder = (home / "nothing").string();
    EXPECT_EQ(ContentFiles::Files("sound"),
              (List<String>{"sound/amb_rain.ogg", "sound/bgm_battle_dark.ogg", "sound/ui_pay.ogg", "sound/ui_tap.ogg"}));
    // Only files right in the folder are listed: picture/item/tea.png is left out.
    EXPECT_EQ(ContentFiles::Files("picture"), (List<String>{"picture/tea.png"}));
}

/// 20 KB a second, and no line stands long enough for all that could come at once.
TEST_F(PatchTest, EverythingArrivesOnASlowLineThatOftenBreaks) {
    std::vector<content::PatchBundle> bundles;
    for (const char* name : {"a", "b", "c", "d"}) {
        // Four of these make two million bytes that really have to cross the line, more than the
        // 1,200,000 after which it breaks.
        const Bytes noise = RandomBytes(500'000);  // can't be packed
        bundles.push_back({name, {{std::string(name) + "/x", {noise.begin(), noise.end()}}}});
    }
    Publish(bundles);
    ASSERT_EQ(Startup(), "");
    // Stands between the downloader and the server on a port of its own. `Startup` went past it,
    // so only the bundles suffer.
    engine::BadLine line(server.Port());
    // Nothing comes through until a frame below allows it.
    line.mayCome = 0;
    int64_t given = 0;
    std::optional<Exception> told;
    CdnBundleDownloader::Create(nullptr).Download(1, "http://127.0.0.1:" + std::to_string(line.Port()) + "/patch/0007",
                                                  StorageUtil::DownloadDir(), StorageUtil::OriginalDir(), Missing(),
                                                  [&](const Exception& exception) { told = exception; });
    EXPECT_TRUE(FramesUntil([&] {
        // 2000 bytes in a frame of a tenth of a second are 20,000 a second. A break every
        // 1,200,000 bytes comes after 600 such frames, a minute of game time. The second number
        // must be a multiple of the first, or the remainder would never be 0.
        constexpr int InAFrame = 2000, BeforeABreak = 1'200'000;
        // More is allowed only once the last share is used up, so a pause doesn't save up a burst.
        if (line.mayCome <= 0) {
            line.mayCome += InAFrame;
            given += InAFrame;
            if (given % BeforeABreak == 0) line.Cut();
        }
        return told.has_value();
    }));
    EXPECT_TRUE(told && !*told) << (told ? told->Message() : "");
    EXPECT_EQ(Missing().size(), 0u);
}

TEST_F(PatchTest, DamagedFilesAreFetchedAgainAndNeverUsed) {
    ASSERT_EQ(Startup(), "");
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    ASSERT_EQ(Patch(downloader), "");
    const LogCapture log;

    // The manifest: cut off, then of the right length and full of nothing.
    const String manifest = Ready("Android");
    const auto size = fs::file_size(manifest.c_str());
    // The wrong length gives this one away; after the next change only the content can.
    fs::resize_file(manifest.c_str(), 5);
    // The start mends the manifest by itself, without a run of the downloader.
    EXPECT_EQ(Startup(), "");
    WriteFileAtomically(manifest, std::string(size, 'x'));
    EXPECT_EQ(Startup(), "");

    // A bundle: the same.
    fs::resize_file(Ready("text").c_str(), 5);
    // A wrong length is noticed without opening the bundle.
    EXPECT_EQ(Missing().size(), 1u);
    WriteFileAtomically(Ready("text"), std::string(fs::file_size(Ready("ui/atlas").c_str()), 'x'));
    EXPECT_EQ(CdnBundleManager::LoadAsset("text", "en"), std::nullopt);
    // A bundle that proves damaged when it is opened is deleted, so that it counts as missing and
    // the next run fetches it.
    EXPECT_FALSE(fs::exists(Ready("text").c_str()));
    // A downloader that has finished refuses another run until it is reset.
    downloader.Reset();
    EXPECT_EQ(Patch(downloader), "");
    EXPECT_EQ(CdnBundleManager::LoadAsset("text", "en"), std::string(5000, 'e'));

    // One wrong letter, which any reader would take for a right one.
    CdnBundleManager::UnloadAllBundles();
    std::string bytes = ReadFile(Ready("text")).value();
    // Falls among the 5000 letters e. Length and structure stay right, so only a check of the
    // whole content can notice it. The bundles were unloaded just before so that the file is
    // really read again.
    bytes[bytes.size() - 2500] = 'a';
    WriteFileAtomically(Ready("text"), bytes);
    EXPECT_EQ(CdnBundleManager::LoadAsset("text", "en"), std::nullopt);
    EXPECT_EQ(Missing().size(), 1u);
    downloader.Reset();
    EXPECT_EQ(Patch(downloader), "");
    EXPECT_EQ(CdnBundleManager::LoadAsset("text", "en"), std::string(5000, 'e'));
}

TEST_F(PatchTest, AServerThatSendsDamagedBundlesIsBelievedAsSoonAsItIsMended) {
    ASSERT_EQ(Startup(), "");
    const std::string path = "/patch/0007/text.zip2";
    // A copy, as the next line changes the one that is served.
    const HttpAnswer sound = files[path];
    // The download itself succeeds, so the damage comes to light only in unpacking.
    files[path].body[sound.body.size() / 2] ^= 0x55;  // of the right length
    struct Listener : CdnBundleDownloader::IListener {
        std::vector<Step> steps;
        int failures = 0;
        void OnStepChanged(CdnBundleDownloader&, Step step) override { steps.push_back(step); }
        // Adds one only for a failure that ends the run. The step must be `Fail` before the
        // listener hears of it, so that a listener may rely on it.
        void OnException(CdnBundleDownloader& d, const Exception&, CdnBundleDownloader::ExceptionHandlingMode mode) override {
            EXPECT_EQ(d.CurStep(), Step::Fail);
            failures += mode == CdnBundleDownloader::ExceptionHandlingMode::WillStop;
        }
    } listener;
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(&listener);
    EXPECT_NE(Patch(downloader, 0), "");
    EXPECT_EQ(listener.failures, 1);
    // Damage in unpacking ends this run; it doesn't go back to downloading by itself.
    EXPECT_EQ(listener.steps, (std::vector<Step>{Step::InternetCheck, Step::DownloadBundleFiles, Step::DecompressBundleFiles, Step::Fail}));

    files[path] = sound;
    downloader.Reset();
    EXPECT_EQ(Patch(downloader, 0), "");
    // One damaged and one mended answer. A second GET in the first run would make it three.
    EXPECT_EQ(Asked("GET " + path), 2);
    EXPECT_EQ(Asked("GET /patch/0007/ui/prefab.zip2"), 1) << "what was sound isn't fetched again";
}

TEST_F(PatchTest, AStalledDownloadIsAbortedAtOnceAndCanGoOn) {
    ASSERT_EQ(Startup(), "");
    files["/patch/0007/text.zip2"].fault = HttpFault::StallBody;
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    const auto begun = std::chrono::steady_clock::now();
    std::optional<Exception> told;
    downloader.Download(1, Url("/patch/0007"), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(), Missing(),
                        [&](const Exception& exception) { told = exception; });
    // Waits until the stalled file has been asked for and more than 20,000 bytes are unpacked,
    // which is more than the picture in "ui/atlas" alone.
    EXPECT_TRUE(FramesUntil([&] { return Asked("GET /patch/0007/text.zip2") == 1 && downloader.CurDecompressProgress() > 20000; }));
    EXPECT_EQ(downloader.CurStep(), Step::DownloadBundleFiles) << "the others are unpacked meanwhile";
    downloader.Abort();
    EXPECT_TRUE(FramesUntil([&] { return told.has_value(); }));
    EXPECT_EQ(told->TypeName(), "HttpFileDownloaderAbortException");
    // Real time, unlike the frames: the abort must not wait for the stalled line to time out.
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));

    // The fault is still set in `files`, but the server no longer shows it.
    faults = 0;
    downloader.Reset();
    EXPECT_EQ(Patch(downloader), "");
}

TEST_F(PatchTest, BundlesComeFromTheirPatchAndOneRunAtATime) {
    // The patch is the last part of the path and must have four digits, with or without a slash
    // behind it. A bundle's `ref` takes its place, and only there: /0012/0013/ with 0009 becomes
    // /0012/0009. Anything but http and https is refused, and so is a number that is the host.
    struct {
        const char *patch, *ref, *url;
    } cases[] = {
        {"http://h/p/0012", "", "http://h/p/0012/ui/a.zip2"},
        {"https://h/p/0012/", "", "https://h/p/0012/ui/a.zip2"},
        {"http://h/p/0012", "0009", "http://h/p/0009/ui/a.zip2"},
        {"http://h/p/012", "", ""},
        {"ftp://h/p/0012", "", ""},
        {"http://0012", "", ""},
        {"http://h/p/0012/0013/", "0009", "http://h/p/0012/0009/ui/a.zip2"},
    };
    for (const auto& c : cases) {
        CdnBundleInfo info;
        info.bundleName = "ui/a";
        info.refRev = c.ref;
        String url;
        // A refusal throws and leaves the address empty, which is what "" stands for in the table.
        try {
            url = CdnBundleDownloader::BuildBundleUrl(c.patch, info);
        } catch (const std::invalid_argument&) {
        }
        EXPECT_EQ(url, c.url) << c.patch;
    }

    ASSERT_EQ(Startup(), "");
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    ASSERT_EQ(Patch(downloader), "");
    // The last run succeeded but wasn't followed by `Reset`, so this one is refused, and the
    // refusal itself leaves the step at `Fail`.
    downloader.Download(1, Url("/patch/0007"), "", "", {},
                        [](const Exception& e) { EXPECT_STREQ(e.Message(), "the downloader is in use"); });
    EXPECT_EQ(downloader.CurStep(), Step::Fail);
}

TEST_F(PatchTest, TheCleanerKeepsWholeFilesOfTheCurrentListOnly) {
    ASSERT_EQ(Startup(), "");
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    ASSERT_EQ(Patch(downloader), "");
    // Has the form of a bundle's file, name and hash, but the current list doesn't know this hash.
    WriteFileAtomically(StorageUtil::OriginalDir() + "text_oldbuild", "x");
    WriteFileAtomically(StorageUtil::DownloadDir() + "half._", "x");
    // In the list, but of the wrong length, so it must go as well.
    fs::resize_file(Ready("ui/atlas").c_str(), 7);
    const auto clean = [] {
        return [](auto callback) {
            CdnBundleCleaner::Clean(CdnBundleManager::BundleInfos(), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(), callback);
        };
    };
    EXPECT_EQ(Report(clean()), "");
    EXPECT_EQ(FilesIn(StorageUtil::OriginalDir()), 3u) << "the manifest and two bundles";
    EXPECT_EQ(FilesIn(StorageUtil::DownloadDir()), 0u);

    // Only "ui/atlas" is missing now and no part of it was downloaded, so both sums must equal its
    // full sizes. The callback fills these locals, so it has to come before the call returns.
    int64_t download = 0, decompress = 0;
    CdnBundleCalculator::CalculateDownloadAndDecompressSize(Missing(), StorageUtil::DownloadDir(), StorageUtil::OriginalDir(),
                                                            [&](const Exception&, int64_t a, int64_t b) { download = a, decompress = b; });
    EXPECT_EQ(download, Missing()[0].compressedSize);
    EXPECT_EQ(decompress, Missing()[0].originalSize);
}

TEST(CdnBundleInfoTest, ListsThatCouldDoHarmAreRefused) {
    const auto parse = [](const std::string& entries) { return CdnBundleInfo::ParseBundleInfoList(R"({"bundles":[)" + entries + "]}"); };
    const List<CdnBundleInfo> good = parse(R"({"name":"text","af_hash":"abc","size":10,"downSize":4,"ref":"0005"})");
    // Name and hash are joined into a path on the device, which is why neither may hold a way out
    // of the folder.
    EXPECT_EQ(good[0].filePath, "text_abc");
    EXPECT_EQ(good[0].refRev, "0005");
    // Refused are steps upwards in the name, the hash or the `ref`, a name that isn't text, a
    // missing hash and a name that comes twice. One bad entry spoils the whole list.
    for (const char* bad :
         {R"({"name":"../text","af_hash":"a","size":1,"downSize":1})", R"({"name":"text","af_hash":"/../../a","size":1,"downSize":1})",
          R"({"name":"text","af_hash":"a","size":1,"downSize":1,"ref":"../x"})", R"({"name":5,"af_hash":"a","size":1,"downSize":1})",
          R"({"name":"text","size":1,"downSize":1})",
          R"({"name":"a","af_hash":"a","size":1,"downSize":1},{"name":"a","af_hash":"b","size":1,"downSize":1})"})
        EXPECT_THROW(parse(bad), std::runtime_error) << bad;
}

TEST(ViewPatchSelectorTest, SpeechInOtherLanguagesStaysWhereItIs) {
    // `other` marks speech that a player with this voice doesn't need. Under "kr" that is what
    // lies in a "ja" folder. Under "ja" it is the voice files in no language folder and the heroes
    // of "en", while heroes in no language folder are still wanted, and music is no speech even in
    // a language folder.
    struct {
        const char *name, *voice;
        bool other;
    } cases[] = {
        {"snd/ja/hero/h001", "kr", true},  {"voice/ja/area", "kr", true}, {"snd/hero/h001", "kr", false},    {"voice/area/x", "kr", false},
        {"voice/code", "kr", false},       {"text", "kr", false},         {"snd/ja/hero/h001", "ja", false}, {"snd/hero/h001", "ja", false},
        {"voice/ja/area", "ja", false},    {"voice/area/x", "ja", true},  {"voice/code", "ja", true},        {"snd/en/hero/h1", "ja", true},
        {"snd/en/bgm/theme", "ja", false},
    };
    for (const auto& c : cases) EXPECT_EQ(ViewPatchSelector::IsOtherVoice(c.name, c.voice), c.other) << c.name << " " << c.voice;
}

}  // namespace
}  // namespace game
