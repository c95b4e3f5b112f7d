/*
 * Checks the theme against the real content/look/theme.json, found from the working directory, so
 * changing a value there means changing it here. One test looks values up by dotted paths and by
 * name, the other checks the easing curves.
 */
#include "engine/ui/Theme.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

using namespace engine;

TEST(Theme, AnswersByTheWayThroughTheFile) {
    const Ptr<Theme> theme = Theme::Load("content/look/theme.json");
    ASSERT_TRUE(theme);
    EXPECT_EQ(theme->On(Ground::Paper).text, Color::Rgb(0x2A2333));
    EXPECT_EQ(theme->GetColor("onButton.primary"), Color::Rgb(0x2A1A10));
    // The last two digits, B8, are the opacity.
    EXPECT_EQ(theme->GetColor("dim"), Color::Rgba(0x0A0E22B8));
    EXPECT_EQ(theme->Number("space.betweenPanels"), 16);
    EXPECT_EQ(theme->TextSize("title"), 36);
    EXPECT_EQ(theme->Rarity(5).name, "Brassbound");
    // A number beyond the known rarities still gets an answer.
    EXPECT_EQ(theme->Rarity(99).name, "Starlit");
    EXPECT_FLOAT_EQ(theme->Motion("press").time, 0.06f);
    EXPECT_FLOAT_EQ(theme->Motion("popup").back, 0.16f);
    EXPECT_EQ(theme->Shadow("panel").blur, 20);

    LogCapture log;
    // The misspelt path gives a default colour and leaves its name in the log.
    EXPECT_EQ(theme->GetColor("paper.txet"), Color());
    EXPECT_TRUE(log.Has("\"paper.txet\""));
}

TEST(Theme, MovementsStartEndAndSwingAsTheirCurvesSay) {
    const Ptr<Theme> theme = Theme::Load("content/look/theme.json");
    ASSERT_TRUE(theme);
    for (const char* ease : {"out", "inOut", "back", "in"}) {
        // Both ends must be met exactly, without rounding.
        EXPECT_EQ(theme->Ease(ease, 0), 0) << ease;
        EXPECT_EQ(theme->Ease(ease, 1), 1) << ease;
    }
    // "inOut" has the points (0.5, 0) and (0.2, 1). At s = 0.5: x = 0.375 * 0.7 + 0.125 = 0.3875, y = 0.375 + 0.125 = 0.5.
    EXPECT_NEAR(theme->Ease("inOut", 0.3875f), 0.5f, 1e-3f);
    // This curve overshoots its goal before it settles on 1.
    EXPECT_GT(theme->Ease("back", 0.5f), 1);
}
