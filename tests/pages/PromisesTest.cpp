/*
 * Buys, upgrades and collects on a row of pages and checks that each change in what the company
 * owns was a number the player could read there. Belongings is taken before and after the touches,
 * and Read gathers the visible numbers before the first touch and after each one. The difference
 * of the two is then looked up among the gathered numbers, regardless of its sign.
 */
#include <cctype>
#include <map>
#include <set>

#include "data/ItemTypeUtil.h"
#include "data/Purses.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

class PromisesTest : public PagesFixture {
protected:
    /// The company's money, and how much it has of whatever stacks.
    static std::map<std::string, int64_t> Belongings() {
        std::map<std::string, int64_t> all;
        for (const Purse& purse : Purses) all[Format("{0}", purse.type)] = Team().*purse.amount;
        all["Energy"] = Team().GetCurEnergy(Now());  // it grows by itself
        for (const auto& item : Team().items)
            if (ItemTypeUtil::IsStackable(item->type)) all[Format("thing {0}", item->type)] += item->count;
        // Added up and not set, since several entries may be of the same type. A thing the company
        // has none of may be missing from the map altogether.
        return all;
    }
    /// All numbers that a player has read since the page opened.
    void Read() {
        // -1 means that no number has begun. "1,250 / 3" gives 1250 and 3: the comma is skipped,
        // the blank ends the first number, and the blank added to the text ends the last. A point
        // also ends a number, so "1.5" is read as 1 and 5.
        for (const std::string& text : Driver::VisibleTexts(World::Here())) {
            int64_t number = -1;
            for (const char letter : text + " ") {
                if (std::isdigit(uint8_t(letter))) number = std::max<int64_t>(number, 0) * 10 + (letter - '0');
                else if (letter != ',' && number >= 0) read.insert(std::exchange(number, -1));
            }
        }
    }

    std::set<int64_t> read;
};

/// With several at once, and on a day with something extra.
TEST_F(PromisesTest, WhatIsPaidAndGivenCouldBeRead) {
    constexpr int64_t ThreeDays = 3 * 24 * 60 * 60 * 1000;
    ComeIn();
    clock.passed += ThreeDays;  // to Saturday
    UIAchievementAlert::Suppress(ViewLoader::Instance());
    const struct {
        const char* page;
        std::vector<const char*> touches;
    } cases[] = {
        {"counter Honor", {"tap \"Lamp oil\"", "tap More", "tap Buy"}},
        {"counter Raid", {"tap \"Moor studs\"", "tap More", "tap Buy"}},
        {"counter Mileage", {"tap \"Thimbles\"", "tap More", "tap More", "tap Buy"}},
        {"open UISpecialShopPopup\nsleep 1\ntap Gold", {"tap \"Jar of\"", "tap More", "tap Buy"}},
        {"open UISpecialShopPopup\nsleep 1\ntap Energy", {"tap \"Can of oil\"", "tap More", "tap More", "tap Buy"}},
        {"open ShopView\nsleep 1\ntap MonthlyShop\nsleep 1", {"tap First", "tap Yes"}},
        {"open HeroView\nsleep 1\ntap Skill", {"tap OnAllSkillLevelUp", "tap Yes"}},
        {"open HeroView\nsleep 1\ntap Gear", {"tap LargerBag", "tap Buy"}},
        {"forge Enchant\nsleep 1", {"tap More", "tap Strengthen"}},
        {"open InnView\nsleep 1\ntap Interaction\nsleep 1\ntap InnGuest", {"tap \"Sew buttons on\""}},
        {"open ExpeditionView\nsleep 1\ntap Fetch\nsleep 1\ntap Ok", {"tap Send", "tap SendThem"}},
        {"open UIUnifiedEventPopup\nsleep 1\ntap \"Season of\"", {"tap Light", "tap Yes"}},
        {"open UIMailBoxPopup", {"tap allConfirmOnBtn"}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.page);
        ASSERT_EQ(Take("open CampView\nalone\n" + std::string(one.page) + "\nsleep 1"), "");
        const auto before = Belongings();
        // Begun anew for each case, so that a number from an earlier page cannot vouch for this
        // one.
        read = {1};  // one piece needs no number
        Read();
        for (const char* touch : one.touches) {
            EXPECT_EQ(Take(touch + std::string("\nsleep 2")), "");
            // Read after each touch, because a price or an amount may stand only in a popup that
            // the next touch closes.
            Read();
        }
        auto after = Belongings();
        // Something must have changed, or the comparison below would pass with nothing bought.
        EXPECT_NE(before, after);
        // Turns amounts into changes: 500 before and 380 after leave -120, and 120 must have been
        // read. What is used up and gone from the second map starts there at 0 and comes out
        // negative; what is new keeps its full amount.
        for (const auto& [what, amount] : before) after[what] -= amount;
        for (const auto& [what, change] : after) EXPECT_TRUE(change == 0 || read.contains(std::abs(change))) << what << ": " << change;
        UIPopupBase::ForceDestroyAllPopup();
    }
    UIAchievementAlert::Unsuppress(ViewLoader::Instance());
}

}  // namespace
}  // namespace game
