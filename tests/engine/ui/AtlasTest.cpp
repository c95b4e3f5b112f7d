/*
 * Checks how a sprite is cut into quads for a widget and how an atlas finds, loads and gives up
 * its pictures. The sprite tests work on plain numbers from Panel and need no renderer. The atlas
 * tests read a small JSON description together with its pixels. Two of them upload to AtlasPages
 * on a null renderer and then hand over a callback through SetMore, which supplies pictures that
 * the description doesn't name.
 */
#include "engine/ui/Atlas.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"

using namespace engine;

// 20 x 10 units at two pixels a unit, 4 units of bleed: 56 x 36 pixels on a page of 112 x 72.
static AtlasSprite Panel() {
    AtlasSprite sprite;
    // The border runs left, bottom, right, top: the upper left corner below takes 6 and 3 of it,
    // the lower right one 4 and 2.
    sprite.size = {20, 10}, sprite.border = {6, 2, 4, 3}, sprite.bleed = 4;
    sprite.onPage = {56, 36, 56, 36}, sprite.pageSize = {112, 72};
    return sprite;
}

TEST(AtlasSprite, BordersAndBleedKeepTheirSizeWhileTheMiddleStretches) {
    SpriteQuad quads[9];
    ASSERT_EQ(Panel().Cut({100, 200, 50, 30}, quads), 9);
    // Upper left: 4 of bleed and 6, 3 of border. The widget's upper edge stands at 230.
    EXPECT_EQ(quads[0].place, (Rect{96, 227, 10, 7}));
    // The picture starts at half the page in both directions. The corner's 10 by 7 units are 20 by
    // 14 pixels there.
    EXPECT_EQ(quads[0].uv, (Rect{0.5f, 0.5f, 20 / 112.0f, 14 / 72.0f}));
    // What the borders leave: 50 - 6 - 4 = 40 wide and 30 - 2 - 3 = 25 high.
    EXPECT_EQ(quads[4].place, (Rect{106, 202, 40, 25}));
    EXPECT_EQ(quads[8].place, (Rect{146, 196, 8, 6}));
    // The last column starts at pixel 56 + 20 + 20 = 96, after the left border with its bleed and
    // a middle of 10 units. The last row starts at 36 + 14 + 10 = 60.
    EXPECT_EQ(quads[8].uv, (Rect{96 / 112.0f, 60 / 72.0f, 16 / 112.0f, 12 / 72.0f}));
}

TEST(AtlasSprite, TooNarrowAWidgetShrinksBothBordersTogether) {
    SpriteQuad quads[9];
    // The left needs 4 + 6 = 10 and the right 4 + 4 = 8, but only 1 + 2 * 4 = 9 units are there,
    // so both are halved to 5 and 4. Two columns of three rows make six quads.
    ASSERT_EQ(Panel().Cut({0, 0, 1, 30}, quads), 6);  // 9 units with bleed for 10 and 8: no middle column
    EXPECT_FLOAT_EQ(quads[0].place.width, 5);
    EXPECT_FLOAT_EQ(quads[1].place.width, 4);
    EXPECT_FLOAT_EQ(quads[1].place.x, 1);
}

TEST(AtlasSprite, WholePicturesScaleWithTheirBleedAndACallersBorderReplacesTheOwn) {
    SpriteQuad quads[9];
    AtlasSprite sprite = Panel();
    sprite.whole = true;
    ASSERT_EQ(sprite.Cut({0, 0, 40, 20}, quads), 1);
    // The widget is twice the sprite's size, so the bleed doubles to 8: 40 + 2 * 8 = 56 wide and
    // 20 + 2 * 8 = 36 high.
    EXPECT_EQ(quads[0].place, (Rect{-8, -8, 56, 36}));
    EXPECT_EQ(quads[0].uv, (Rect{0.5f, 0.5f, 0.5f, 0.5f}));

    sprite = Panel();
    ASSERT_EQ(sprite.Cut({0, 0, 40, 20}, quads, {1, 0, 1, 0}), 9);
    // The left column is 4 of bleed and 1 of border. The upper border is 0, yet its row remains
    // because of the bleed, hence nine quads.
    EXPECT_EQ(quads[0].place, (Rect{-4, 20, 5, 4}));
}

TEST(Atlas, FindsByNameAndReportsAnUnknownOneOnce) {
    const auto json = Json::Parse(R"({"sprites": {
        "tab": {"page": 0, "at": [0, 0, 8, 4], "size": [4, 2], "border": [1, 0, 1, 0]},
        "lost": {"page": 3, "at": [0, 0, 8, 4], "size": [4, 2]}}})");
    LogCapture log;
    const Ptr<Atlas> atlas = Atlas::Read("ui", *json, {Pixels(16, 16)});
    // It names page 3, but only one page is handed over.
    EXPECT_TRUE(log.Has("\"lost\" has no place on a page"));
    ASSERT_TRUE(atlas->Find("tab"));
    EXPECT_EQ(atlas->Find("tab")->size, (Vec2{4, 2}));
    EXPECT_FALSE(atlas->Find("tabb"));
    // Taken after the first miss, so that a second report of the same name would make the log
    // longer.
    const size_t length = log.Text().size();
    EXPECT_TRUE(log.Has("no sprite \"tabb\""));
    EXPECT_FALSE(atlas->Find("tabb"));
    EXPECT_EQ(log.Text().size(), length);
}

TEST(Atlas, OtherPicturesAreLoadedOnceWhenTheyAreAskedFor) {
    const auto renderer = MakeNullRenderer();
    AtlasPages pages(*renderer);
    const auto json = Json::Parse(R"({"sprites":{"panel":{"page":0,"at":[0,0,8,8],"size":[8,8]}}})");
    const Ptr<Atlas> atlas = Atlas::Read("look", *json, {Pixels(8, 8)});
    atlas->Upload(pages);
    std::string asked;
    atlas->SetMore([&](std::string_view name) {
        asked += std::string(name) + " ";
        // Empty pixels tell the atlas that there is no such picture.
        return name == "lamp" ? Pixels(20, 10) : Pixels();
    }, {84, 84});
    EXPECT_TRUE(atlas->Has("panel"));
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(atlas->Has("lamp"));
        EXPECT_FALSE(atlas->Has("ghost"));
        const AtlasSprite* lamp = atlas->Find("lamp");
        ASSERT_TRUE(lamp);
        // The size in units comes from the second argument of SetMore, while the place on the page
        // keeps the picture's own 20 pixels.
        EXPECT_EQ(lamp->size, (Vec2{84, 84}));
        EXPECT_EQ(lamp->onPage.width, 20);
        EXPECT_TRUE(atlas->PageTexture(lamp->page));
    }
    // Two rounds of Has and Find asked once for each name. The miss is remembered too, and "panel"
    // never got here because the atlas has it itself.
    EXPECT_EQ(asked, "lamp ghost ");
    atlas->Release(*renderer);
}

TEST(Atlas, PicturesOfThingsMakeRoomForOthersAndComeBack) {
    const auto renderer = MakeNullRenderer();
    // A single page, which four strips of this size fill: the panel's and three more.
    AtlasPages pages(*renderer, 64, 64, 1);
    const Ptr<Atlas> atlas =
        Atlas::Read("look", *Json::Parse(R"({"sprites":{"panel":{"page":0,"at":[0,0,60,14],"size":[60,14]}}})"), {Pixels(60, 14)});
    atlas->Upload(pages);
    int reads = 0;
    atlas->SetMore([&](std::string_view) { return ++reads, Pixels(60, 14); }, {84, 84});
    // Three stand beside the panel. Letters take no room from them, a fourth takes that of the one nobody has shown for longest.
    for (const char* thing : {"cap", "coat", "boots"}) {
        ASSERT_TRUE(atlas->Find(thing));
        pages.NextFrame();
    }
    // With "cap" used again, "coat" is the one that has rested longest.
    EXPECT_TRUE(atlas->Use(atlas->Find("cap")->strip));
    // A copy, which can still be asked about once the picture has lost its place.
    const AtlasStrip coat = atlas->Find("coat")->strip;
    pages.NextFrame();
    EXPECT_TRUE(atlas->Use(atlas->Find("cap")->strip));
    EXPECT_TRUE(atlas->Use(atlas->Find("boots")->strip));
    EXPECT_EQ(reads, 3);
    EXPECT_TRUE(atlas->Find("sword"));
    EXPECT_FALSE(atlas->Use(coat));
    // Without a new frame the three things would all count as in use, and nothing could make room
    // for "coat".
    pages.NextFrame();
    EXPECT_TRUE(atlas->Find("coat"));
    // Three at first, then "sword", then "coat" a second time.
    EXPECT_EQ(reads, 5);
    EXPECT_TRUE(atlas->Find("panel"));
    atlas->Release(*renderer);
}
