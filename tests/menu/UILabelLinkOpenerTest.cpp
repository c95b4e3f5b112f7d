/*
 * Checks that a label gets a link opener when its text holds a link and none when it doesn't, and
 * that a touch on the link hands its address to the platform. Touches go through the app as input
 * events, in a scene with a camera and a UI root.
 */
#include "screens/menu/UILabelLinkOpener.h"

#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "tests/ui/GameFixture.h"

namespace game {

TEST_F(GameFixture, ATouchedLinkOpensOutsideTheGame) {
    struct Browser : PlatformPlugin {
        std::string shown;
        bool ShowAddress(const String& address) override {
            shown += address + " ";
            return true;
        }
    };
    const auto browser = std::make_shared<Browser>();
    PlatformPlugin::Use(browser);
    templates["scene/S"] =
        R"({"roots":[{"name":"Camera","components":[{"type":"UICamera"}]},{"name":"Root","layer":8,"components":[{"type":"UIRoot"}],
        "children":[{"name":"Text","layer":8,"components":[{"type":"UILabel","width":600,"height":30,"alignment":"Left"}]}]}]})";
    Open("S");
    UILabel& label = *app.GetWorld().Find<UILabel>();
    label.SetText("no link at all");
    EXPECT_FALSE(UILabelLinkOpener::AddComponentWhenIncludeURL(label));
    label.SetText("[url=https://lantern.example/news]the news of today[/url] and more");
    EXPECT_TRUE(UILabelLinkOpener::AddComponentWhenIncludeURL(label));
    Frames(1);
    for (const float x : {-270.0f, 200.0f}) {  // on the link, and beside it
        InputEvent event;
        event.finger = 1;
        // Positions are shares of the screen, with 0.5 in the middle. The left-aligned label is
        // 600 wide and centred, so its text begins at -300; -270 becomes about 0.289 and falls on
        // the link, while 200 lies beside it.
        event.position = {0.5f + x / 1280, 0.5f};
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            event.kind = kind;
            app.Handle(event);
        }
    }
    // The space added after each address would reveal a second opening, so this also proves that
    // the other touch opened nothing.
    EXPECT_EQ(browser->shown, "https://lantern.example/news ");
    PlatformPlugin::Use(std::make_shared<PlatformPlugin>());
}

}  // namespace game
