#include "content/ContentFiles.h"
#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "engine/video/VideoPlayer.h"
#include "screens/startup/IntroVideo1View.h"
#include "screens/startup/UIPatchViewMusicVideo.h"
#include "screens/startup/VideoPlayerHelper.h"
#include "tests/content/ContentFixture.h"
#include "tools/content/media/MediaFile.h"
#include "ui/Screen.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Step = VideoPlayerHelper::PlayerStep;

// Stands still until a test adds to now, which both clocks share. A jump of 5000 so gets past a
// delay without waiting for it.
struct SetClock : Clock {
    int64_t now = 1'000'000;
    int64_t UtcMs() const override { return now; }
    int64_t MonotonicMs() const override { return now; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
};

/// Stands for the screen from which the film is opened.
class StoriesView : public ViewBase {
    COMPONENT(StoriesView, ViewBase)
public:
    game::ViewType ViewType() const override { return game::ViewType::CollectionView; }
};
MEMBERS(StoriesView)

/// The collection of stories, from which the film is opened, and a film of a second.
class FilmTest : public ContentFixture {
protected:
    FilmTest() {
        // TimeUtil goes on reading this very object, so a later change of now takes effect at
        // once. The destructor has to reset it while the clock still exists.
        TimeUtil::Reset(clock);
        Screens::Declared()[int32_t(ViewType::CollectionView)].param = []() -> Ptr<ViewParam> {
            return std::make_shared<IntroVideo1ViewParam>();
        };
        ContentFiles::folder = home.string();
        std::filesystem::create_directories(home / "film");
        templates["scene/Stories"] = SceneText("CollectionView");
        templates["ui/prefab/CollectionView"] = R"({"name":"C","components":[{"type":"StoriesView"}]})";
        templates["ui/prefab/IntroVideo1View"] = R"({"name":"V","components":[{"type":"IntroVideo1View","videoPlayer":"Player",
            "videoTexture":"Screen","textureWidth":64,"textureHeight":32}],"children":[
            {"name":"Player","components":[{"type":"VideoPlayer"}]},{"name":"Screen","components":[{"type":"UITexture"}]}]})";
        templates["ui/popup/MessagePopup"] = R"({"name":"MessagePopup","components":[{"type":"UIMessagePopup"}]})";
    }
    ~FilmTest() override {
        // The declared screens and the content folder belong to the whole program, and a later
        // test would otherwise find this one's values.
        Screens::Declared() = usual;
        ContentFiles::folder = "build/content";
        TimeUtil::Reset();
    }

    // Writes one second of film: SampleRate stereo samples of sound and ten pictures. The streams
    // are added before Begin, and the file is complete only after End. The name matters, as the
    // screens look for their film by it.
    std::string WriteFilm(const char* name = "s3intro_wide.mp4") {
        const std::string path = (home / "film" / name).string();
        content::MediaFile file(path, "mp4");
        const int pictures = file.AddPictures("mpeg4", 2, 64, 32, 10), sound = file.AddSound("aac", 1);
        file.Begin();
        file.Write(sound, content::Stereo(content::SampleRate));
        for (int i = 0; i < 10; ++i) file.Write(pictures, Pixels(64, 32));
        file.End();
        return path;
    }
    // The type alone isn't enough, for the loader may still be busy with that view.
    static bool Shows(ViewType type) { return ViewLoader::Instance().CurrentViewType() == type && !ViewLoader::Instance().IsLoading(); }
    bool IsPlaying() {
        const auto* player = app.GetWorld().Find<VideoPlayer>();
        // A time above zero shows that the film is really running and hasn't merely been asked to.
        return player && player->Time() > 0;
    }

    SetClock clock;
    const Screens::Facts usual = Screens::Declared();
};

TEST_F(FilmTest, EveryWayOutOfTheFilmLeadsBackOnce) {
    WriteFilm();
    struct {
        const char* name;
        Func<void()> end;
    } const ways[] = {
        {"declined", [] { UIPopupBase::GetLastPopup()->No(); }},
        {"watched",
         [this] {
        UIPopupBase::GetLastPopup()->Yes();
        EXPECT_TRUE(FramesUntil([this] { return IsPlaying(); }));
        // Far beyond the end of a film of one second.
        clock.now += 5000;
    }},
        {"left by the back key, twice",
         [this] {
        UIPopupBase::GetLastPopup()->Yes();
        EXPECT_TRUE(FramesUntil([this] { return IsPlaying(); }));
        ViewLoader::Instance().BackToPrev();
        // The second call comes while the first is still being carried out and must do nothing, or
        // it would take the collection off the stack as well.
        ViewLoader::Instance().BackToPrev();
    }},
        {"broken, and given up after another try",
         [this] {
        // The film is gone for good after this, so this row has to stay the last in the table.
        std::filesystem::remove_all(home / "film");
        // The first Yes answers the question whether to play, the second the offer to try again.
        // Both end in an error, and the No after the loop gives up.
        for (int i = 0; i < 2; ++i) {
            UIPopupBase::GetLastPopup()->Yes();
            EXPECT_TRUE(FramesUntil([this] {
                const auto* helper = app.GetWorld().Find<VideoPlayerHelper>();
                // The failure comes first and the question later, so at this point no popup may be
                // open.
                return !UIPopupBase::GetLastPopup() && helper && helper->Step() == Step::Error;
            }));
            clock.now += 5000;  // then the player is asked
            ASSERT_TRUE(FramesUntil([] { return UIPopupBase::GetLastPopup() != nullptr; }));
        }
        UIPopupBase::GetLastPopup()->No();
    }},
    };
    Open("Stories");
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::CollectionView); }));
    const size_t before = ViewLoader::Instance().ViewStack().size();
    for (const auto& way : ways) {
        ViewLoader::Instance().Push(ViewType::IntroVideo1View);
        // The ways use the last popup without checking it, so the test stops here if none has
        // opened.
        ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::IntroVideo1View) && UIPopupBase::GetLastPopup(); })) << way.name;
        way.end();
        EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::CollectionView); })) << way.name;
        // A return that happens twice could show up a little later; these frames give it time to
        // spoil the size of the stack.
        Frames(3);
        EXPECT_EQ(ViewLoader::Instance().ViewStack().size(), before) << way.name;
        EXPECT_EQ(app.GetWorld().Find<VideoPlayerHelper>(), nullptr) << way.name;
    }
}

TEST_F(FilmTest, TheHelperPlaysOncePreparedAndGoesWithItsPicture) {
    const std::string path = WriteFilm();
    World& world = app.GetWorld();
    auto& player = world.Create("Player").Add<VideoPlayer>();
    GameObject& screen = world.Create("Screen");
    auto& picture = screen.Add<UITexture>();
    player.SetSource(path);
    // One picture is too wide and two have no area. Play refuses them at once and the helper stays
    // at Stop.
    for (const auto [width, height] : {std::pair{7681, 32}, {0, 32}, {64, 0}}) {
        VideoPlayerHelper& idle = VideoPlayerHelper::Create(&player, &picture, width, height);
        idle.Play();
        EXPECT_EQ(idle.Step(), Step::Stop) << width << " by " << height;
        idle.Object().Destroy();
    }
    VideoPlayerHelper& helper = VideoPlayerHelper::Create(&player, &picture, 64, 32);
    const auto becomes = [&](Step step) { return FramesUntil([&] { return helper.Step() == step; }); };
    helper.Play();
    // Play only asks the player to prepare. The helper gets to PlayOk by itself in later frames.
    EXPECT_EQ(helper.Step(), Step::PrepareRequest);
    EXPECT_TRUE(becomes(Step::PlayOk));
    helper.Play();
    EXPECT_EQ(helper.Step(), Step::PlayOk);
    player.SetSource("/nowhere");
    // While it plays, another Play changes nothing, as seen just above, so the helper must be
    // stopped before it can take up the new source.
    helper.Stop();
    helper.Play();
    EXPECT_TRUE(becomes(Step::Error));
    helper.Play();
    EXPECT_EQ(helper.Step(), Step::Error);  // until it is stopped

    // The reference turns empty when the helper is destroyed. Only the picture's object is
    // destroyed here, so the helper must notice that and go by itself.
    const Ref<VideoPlayerHelper> left = &helper;
    screen.Destroy();
    EXPECT_TRUE(FramesUntil([&] { return !left; }));
}

TEST_F(FilmTest, TheMusicVideoBeginsAgainUntilItIsCleanedUp) {
    WriteFilm("music-video.mp4");
    const Ptr<const Template> made = Template::Read(Json::Parse(R"({"name":"Video",
        "components":[{"type":"UIPatchViewMusicVideo","videoPlayer":"Player","videoTexture":"Screen"}],"children":[
        {"name":"Player","components":[{"type":"VideoPlayer"}]},{"name":"Screen","components":[{"type":"UITexture"}]}]})"),
                                                    "Video");
    GameObject& object = made->Instantiate(app.GetWorld(), nullptr);
    auto* video = object.Get<UIPatchViewMusicVideo>();
    const auto* player = object.GetInChildren<VideoPlayer>();
    // The picture is hidden until Play, which shows it at once, before the film is prepared.
    EXPECT_FALSE(object.Find("Screen")->ActiveSelf());
    video->Play();
    EXPECT_TRUE(object.Find("Screen")->ActiveSelf());
    EXPECT_TRUE(FramesUntil([&] { return player->Time() > 0.5; }));
    // Back at zero after more than half a second, and then above zero again: only a film that
    // starts over does both.
    EXPECT_TRUE(FramesUntil([&] { return player->Time() == 0; }));
    EXPECT_TRUE(FramesUntil([&] { return player->Time() > 0; }));
    video->CleanUp();
    EXPECT_FALSE(player->IsPlaying());
    // The player stops at once, but the helper's object needs a few frames to disappear.
    Frames(3);
    EXPECT_EQ(app.GetWorld().Find<VideoPlayerHelper>(), nullptr);
}

TEST(VideoCaptionTest, AppearInTheirTimeAndGoBeforeTheNext) {
    // The first caption starts at 1 and ends at 3.5, a blank of 0.5 before the next one at 4. At
    // 1.1 it has faded in for 0.1 of 0.25, which gives 0.4, and at 3.4 it has 0.1 left, again 0.4.
    // At 3.6 it is still the current one but can't be seen. Before the first caption the index is
    // -1.
    const List<IntroVideo1View::Caption> captions = {{1, 0, "one"}, {4, 0, "two"}};
    const struct {
        float time;
        int32_t index;
        float alpha;
    } rows[] = {{0.5f, -1, 0}, {1.1f, 0, 0.4f}, {2, 0, 1}, {3.4f, 0, 0.4f}, {3.6f, 0, 0}, {4.1f, 1, 0.4f}, {2050, 1, 1}, {2052, 1, 0}};
    for (const auto& row : rows) {
        const auto shown = IntroVideo1View::CaptionAt(captions, row.time, {.blank = 0.5f, .fadeIn = 0.25f, .fadeOut = 0.25f});
        EXPECT_EQ(shown.index, row.index) << row.time;
        EXPECT_NEAR(shown.alpha, row.alpha, 0.001f) << row.time;
    }
}

}  // namespace
}  // namespace game
