#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

class DeedsTest : public PagesFixture {
protected:
    std::string Words() {
        std::string all;
        for (const std::string& line : PagesInWords().Read(app.GetWorld(), "")) all += line + "\n";
        return all;
    }
    void Open(const std::string& steps) {
        UIPopupBase::ForceDestroyAllPopup();
        BeginAnew();
        ASSERT_EQ(Take("open BagView\nopen CampView\nalone\n" + steps + "\nsleep 2"), "");
    }
};

/// Whoever has done something reads there what he would find if he came in anew.
TEST_F(DeedsTest, AreSeenOnThePageAndBeneathWhatHasOpenedThere) {
    ComeIn();
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    const struct {
        const char *page, *deed, *then = "";  // "": what it says when it is opened anew
    } cases[] = {
        {"tap Pass", "tap OpenPass\nsleep 1\ntap Buy\nsleep 1\ntap Yes\nsleep 2\ntap \"Put away\"", "Barro thanks his customers | (gift)"},
        {"open InnView\nsleep 1\ntap InnStranger\nsleep 1\ntap InnRelationPopup/Before",
         "tap Package\nsleep 1\ntap \"Buy for\"\nsleep 1\ntap Yes"},
        {"sleep 1",
         "tap Festival\nsleep 1\ntap EventStep/Take\nsleep 1\ntap Choose\nsleep 1\ntap Yes\nsleep 2\ntap \"Welcome\"\nsleep 2\n"
         "tap \"Put away\"\nsleep 3\ntap \"Not now\"\nsleep 1\nkey escape"},
        {"open GuildSquareMgrView\nsleep 1\ntap OrnamentList\nsleep 1\ntap WhereFrom",
         "tap \"Go there\"\nsleep 1\ntap TakeAll\nsleep 3\ntap \"Put away\"\nsleep 1\nkey escape"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.deed);
        Open(one.page);
        const std::string before = Words();
        ASSERT_EQ(Take(std::string(one.deed) + "\nsleep 3"), "") << Words();
        const std::string after = Words();
        EXPECT_NE(after, before);
        EXPECT_NE(after.find(one.then), after.npos) << after;
        if (!*one.then) Open(one.page);
        EXPECT_EQ(after, Words());
    }
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

}  // namespace
}  // namespace game
