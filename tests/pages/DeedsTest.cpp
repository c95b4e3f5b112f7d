/*
 * Plays what a player does on a page and checks what it leaves behind. The first test compares the
 * page's words after the deed with those of a fresh visit, the second compares how far lists are
 * scrolled before and after. Both run through tables of written steps, and Open starts every case
 * from the same state, so that no case builds on the one before.
 */
#include "engine/ui/UIScrollView.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

class DeedsTest : public PagesFixture {
protected:
    // Popups go first, then the state is begun anew, then the steps lead to the page. A failed
    // ASSERT leaves just this method, and the test that called it goes on.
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
    // Each deed also closes what it has opened, so that the words read afterwards are those of the
    // page it began on.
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
        // If the deed changed nothing, the comparison with a fresh visit would prove nothing.
        EXPECT_NE(after, before);
        EXPECT_NE(after.find(one.then), after.npos) << after;
        // Without a text in `then`, the page is opened afresh and has to read the same. With one,
        // that text is the measure and the page stays as it is.
        if (!*one.then) Open(one.page);
        EXPECT_EQ(after, Words());
    }
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

/// What one wants next lies where it lay, in lists that still stand at their top, too.
TEST_F(DeedsTest, LeaveListsWhereTheyWere) {
    ComeIn();
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    // An empty `pull` leaves the list at its top, where a jump back to the top wouldn't show but
    // any other move does.
    const struct {
        const char *page, *pull, *deed;
    } cases[] = {
        {"counter Honor", "", "tap 690 520\nsleep 1\ntap Buy"},
        {"counter Costume", "", "tap 940 520\nsleep 1\ntap Buy\nsleep 1\ntap Yes\nsleep 2\ntap Yes"},
        {"open BagView\nsleep 1\ntap \"To use\"", "", "tap 800 450\nsleep 1\ntap SellSome\nsleep 1\ntap \"Sell all\""},
        {"open BagView\nsleep 1\ntap \"To use\"", "drag 1000 560 1000 450 1",
         "tap 800 450\nsleep 1\ntap SellSome\nsleep 1\ntap \"Sell all\""},
        {"open BagView\nsleep 1\ntap Sell", "drag 1000 500 1000 440 1",
         "tap 960 400\ntap 860 400\nsleep 1\ntap SellAll\nsleep 1\ntap \"Sell\""},
        {"open ForgeView\nsleep 1\ntap \"Take apart\"", "drag 900 560 900 500 1",
         "tap 900 420\nsleep 1\ntap Go\nsleep 5\ntap \"Put away\""},
    };
    // One whole number for each list in sight that can scroll, in the order in which they are
    // found.
    const auto places = [] {
        std::vector<UIScrollView*> lists;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(lists);
        std::string all;
        for (UIScrollView* list : lists)
            if (list->IsActive() && !list->Fits()) all += Format("{0} ", int(Length(list->Offset())));
        return all;
    };
    // The first value is widened so that the sum is reckoned in 64 bits. Buying lowers it and
    // selling raises it, so one number serves all the cases.
    const auto purses = [] { return int64_t(Team().gold) + Team().honor + Team().costumeCoin; };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.deed);
        Open(one.page);
        ASSERT_EQ(Take(std::string(one.pull) + "\nsleep 2"), "");
        const std::string before = places();
        const int64_t owned = purses();
        // There must be a list that can scroll, or its place couldn't be lost.
        EXPECT_NE(before, "");
        ASSERT_EQ(Take(std::string(one.deed) + "\nsleep 3"), "") << Words();
        // Shows that the deed really went through, since a list also stays put when nothing
        // happens.
        EXPECT_NE(purses(), owned) << Words();
        EXPECT_EQ(places(), before);
    }
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

}  // namespace
}  // namespace game
