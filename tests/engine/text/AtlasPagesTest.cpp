#include "engine/render/Renderer.h"
#include "engine/text/AtlasPages.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class AtlasPagesTest : public testing::Test {
protected:
    AtlasPages::Place Put(int width, int height, AtlasPages::Keep keep = AtlasPages::Keep::WhileUsed) {
        return pages.Insert(Pixels(width, height), keep);
    }

    std::unique_ptr<Renderer> renderer = MakeNullRenderer(100, 100);
    AtlasPages pages{*renderer, 64, 64, 2};
};

}  // namespace

TEST_F(AtlasPagesTest, PicturesNeverOverlap) {
    std::vector<AtlasPages::Place> places;
    for (int i = 0; i < 60; ++i)
        if (const auto place = Put(3 + i * 7 % 13, 4 + i * 5 % 17); place.texture) places.push_back(place);
    EXPECT_GT(places.size(), 40u);
    for (const auto& a : places) {
        EXPECT_LE(a.pixels.x + a.pixels.width, 63);
        EXPECT_LE(a.pixels.y + a.pixels.height, 63);
        for (const auto& b : places) {
            if (&a == &b || !(a.texture == b.texture)) continue;
            const bool apart = a.pixels.x + a.pixels.width < b.pixels.x || b.pixels.x + b.pixels.width < a.pixels.x ||
                               a.pixels.y + a.pixels.height < b.pixels.y || b.pixels.y + b.pixels.height < a.pixels.y;
            EXPECT_TRUE(apart);
        }
    }
}

TEST_F(AtlasPagesTest, WhatIsUsedStaysAndTheOldestGivesWay) {
    // Each fills a quarter of a page.
    const auto kept = Put(60, 14, AtlasPages::Keep::UntilRemoved);
    std::vector<AtlasPages::Place> places;
    for (int i = 0; i < 7; ++i) {
        places.push_back(Put(60, 14));
        pages.NextFrame();
    }
    EXPECT_TRUE(pages.Use(places[0].strip));
    const auto next = Put(60, 14);
    EXPECT_TRUE(next.texture);
    EXPECT_TRUE(pages.Has(places[0].strip));   // drawn in this frame
    EXPECT_FALSE(pages.Use(places[1].strip));  // the oldest but that
    EXPECT_TRUE(pages.Has(places[2].strip));
    EXPECT_TRUE(pages.Has(kept.strip));

    // A taller one takes the place of the two neighbours that rest longest; no. 2 stands alone between others.
    EXPECT_TRUE(Put(20, 30).texture);
    const bool there[] = {true, false, true, false, false, true, true};
    for (size_t i = 0; i < places.size(); ++i) EXPECT_EQ(pages.Has(places[i].strip), there[i]) << i;

    // When this frame draws from everything, nothing gives way.
    AtlasPages::Place full;
    while ((full = Put(60, 14)).texture) {
    }
    EXPECT_TRUE(pages.Has(next.strip));
    pages.Remove(kept);
    EXPECT_TRUE(Put(60, 14).texture);
    EXPECT_FALSE(Put(100, 4).texture);  // wider than a page
}
