/*
 * Checks how hero pictures are sized, placed and loaded. The fixture replaces the texture loader
 * with one that makes pictures in memory and notes each path it is asked for, so a test can see
 * what was loaded and in which order. Portrait rows lead from a race to such a path, and the
 * helpers then fit the picture to its frame or to its row. Loading and fading go on from frame to
 * frame, so those checks depend on how many frames have run.
 */
#include "account/hero/IllustTransformHelper.h"
#include "account/hero/PortraitBorderHelper.h"
#include "data/tables/LookTables.h"
#include "data/tables/TextureTables.h"
#include "engine/ui/UISprite.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIAsyncTexture.h"

namespace game {
namespace {

/// Pictures of 256 by 256 units, named by their paths.
class HeroPicturesTest : public GameFixture {
protected:
    HeroPicturesTest() {
        // The loader is static and holds a pointer to this fixture, so the destructor has to take
        // it away before the fixture is gone.
        AssetLoader<TextureAsset>::load = [this](const String& path) {
            loaded += path + " ";
            auto picture = std::make_shared<TextureAsset>();
            picture->size = {256, 256};
            picture->path = path;
            return picture;
        };
        for (const int race : {1, 2, 3, 4}) {
            TextureConfig& row = PortraitTable::Instance().datas.emplace_back();
            row.type = race;
            row.texturePath = "face" + std::to_string(race);
        }
    }
    ~HeroPicturesTest() override {
        AssetLoader<TextureAsset>::load = nullptr;
        // These tables are shared by all tests of the process, and rows left behind would show up
        // in the next one.
        PortraitTable::Forget();
        PortraitBorderConfigTable::Forget();
        IllustTransformTable::Forget();
    }
    UITexture& NewPicture() { return world.Create("Picture").Add<UITexture>(); }

    World& world = app.GetWorld();
    std::string loaded;
};

}  // namespace

TEST_F(HeroPicturesTest, AFaceFitsItsFrameAndItsRace) {
    PortraitBorderContextConfig& context = PortraitBorderConfigTable::Instance().contextConfigs.emplace_back();
    context.name = "Default";
    context.configs = {{3, 5, 0}};
    templates["ui/Face"] = R"({"name":"Face","components":[{"type":"UITexture"},
        {"type":"PortraitBorderHelper","innerSize":[100,120],"outerSize":[200,240]}]})";
    UITexture& face = *LoadAsset<const Template>("ui/Face")->Instantiate(world).Get<UITexture>();
    Frames(2);
    EXPECT_EQ(face.Width(), 100) << "without a picture nothing changes";
    face.SetPicture(PortraitTable::Instance().GetTexture(3));
    PortraitBorderHelper::Apply(face, 3);
    // The border is added on both sides of the inner size: 100 + 64 + 64 = 228 and 120 + 64 + 64 =
    // 248.
    EXPECT_EQ(face.Width(), 228);
    EXPECT_EQ(face.Height(), 248);
    EXPECT_EQ(face.Border(), (Vec4{64, 64, 64, 64}));
}

TEST_F(HeroPicturesTest, AFullPictureStandsAsItsRowSays) {
    IllustTransformTable::Instance().configs = {{"bag", 2, {10, -5}, {300, 400}, 0.5f}, {"shop", 2, {}, {100, 100}, 1}};
    UITexture& picture = NewPicture();
    auto& helper = picture.Object().Add<IllustTransformHelper>();
    picture.SetPicture(PortraitTable::Instance().GetTexture(2));
    helper.Refresh(2);  // no row for its category: the first
    // The width is that of the row times its scale, 300 * 0.5 = 150. The shop row would have given
    // 100.
    EXPECT_EQ(picture.Width(), 150);
    EXPECT_EQ(picture.Object().LocalPosition().y, -5);
    // Race 9 has no row at all, so the picture goes back to its own size.
    helper.Refresh(9);
    EXPECT_EQ(picture.Width(), 256);
}

TEST_F(HeroPicturesTest, OnlyTheLastFaceThatWasAskedForIsShown) {
    UITexture& picture = NewPicture();
    auto& face = picture.Object().Add<UIAsyncTexture>();
    // The first argument is the order, and lower numbers load first. The second call replaces the
    // first, so face1 isn't loaded.
    face.LoadPortrait(5, {&picture}, 1, 0);
    face.LoadPortrait(5, {&picture}, 2, 0);
    UITexture& other = NewPicture();
    // This request comes last but has order 1, so it goes ahead of the one with order 5.
    other.Object().Add<UIAsyncTexture>().LoadPortrait(1, {&other}, 3, 0);
    EXPECT_EQ(loaded, "");
    EXPECT_EQ(picture.Alpha(), 0);
    Frames(1);
    EXPECT_EQ(loaded, "face3 ") << "one a frame, by order";
    Frames(1);
    EXPECT_EQ(loaded, "face3 face2 ");
    EXPECT_EQ(picture.GetPicture()->path, "face2");
    EXPECT_LT(picture.Alpha(), 1);
    Frames(12);
    EXPECT_EQ(picture.Alpha(), 1);

    face.LoadPortrait(5, {&picture}, 3, 0);  // known by now
    EXPECT_EQ(picture.GetPicture()->path, "face3");
    EXPECT_EQ(picture.Alpha(), 1);
    // An order of -1 doesn't wait for a frame, even for a picture that hasn't been loaded yet.
    face.LoadPortrait(-1, {&picture}, 4, 0);
    EXPECT_EQ(picture.GetPicture()->path, "face4");
    // Face1 is still unknown, as its first request was replaced, so this one waits for the next
    // frame. By then the object is inactive, and the picture gets its full alpha without fading.
    face.LoadPortrait(0, {&picture}, 1, 0);
    picture.Object().SetActive(false);
    Frames(1);
    EXPECT_EQ(picture.Alpha(), 1) << "nobody sees it fade in";
}

}  // namespace game
