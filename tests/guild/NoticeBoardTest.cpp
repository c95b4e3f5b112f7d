#include "engine/ui/UILabel.h"
#include "screens/guild/GuildSquareNotice.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

/// What stands on the board is read from a balloon, which has room for five lines.
TEST_F(GameFixture, ANoticeEndsAfterFiveLinesHoweverItIsWritten) {
    std::string words;
    for (int i = 0; i < 120; ++i) words += "soup ";
    const struct {
        String notice;
        size_t lines;
        bool isCut;
    } cases[] = {{"One\n\n  two  \r\nthree", 3, false}, {"1\n2\n3\n4\n5\n6\n7", 5, true}, {words, 5, true}};
    for (const auto& c : cases) {
        UILabel& label = app.GetWorld().Create("Notice").Add<UILabel>();
        GuildSquareNoticeObject::SpeechBalloonCustomLabelTextInjector(label, c.notice);
        EXPECT_EQ(label.Layout().Lines().size(), c.lines) << c.notice;
        EXPECT_LT(label.PrintedSize().x, 450) << c.notice;
        EXPECT_EQ(label.Layout().IsCut(), c.isCut) << c.notice;
    }
}

}  // namespace
}  // namespace game
