/*
 * Checks two pure choices behind the guild war screens: the order in which rival forts are listed
 * and the guards picked for free posts. The fixture registers a bare scene before opening it and
 * fixes the team's id. The tests then build records in memory and compare whole lists, so order
 * counts.
 */
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/guildwar/GuildWarMgrView.h"
#include "screens/guildwar/GuildWarOffenseView.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class WarScreensTest : public GameFixture {
protected:
    WarScreensTest() {
        templates["scene/S"] = SceneText("NoView");
        Open("S");
        Team()._id = "0123456789abcdef01234567";
    }
};

}  // namespace

TEST_F(WarScreensTest, EverybodySeesTheRivalsFortsInAnOrderOfHisOwnForTheDay) {
    List<Ptr<GuildWarOffenseFortressSchema>> forts = Empty;
    for (int32_t type = 1; type <= 8; ++type) {
        forts.push_back(std::make_shared<GuildWarOffenseFortressSchema>());
        forts.back()->type = type;
    }
    // Both calls pass the same eight forts, and only the reset time differs, by 86,400,000 ms or
    // one day. Each expected list holds 1 to 8 once, so nothing is lost or doubled.
    const auto order = [&forts](int64_t resetTime) {
        GuildWarEntryStateSchema state;
        state.resetTime = resetTime;
        List<int32_t> types;
        for (const auto& fort : UIGuildWarOffenseFortressListElemSource::Create(state, 1, forts, Empty))
            types.push_back(fort->_fortress->type);
        return types;
    };
    EXPECT_EQ(order(1700000000000), (List<int32_t>{5, 8, 6, 1, 4, 3, 7, 2}));
    EXPECT_EQ(order(1700086400000), (List<int32_t>{8, 3, 5, 4, 6, 1, 2, 7}));
}

TEST_F(WarScreensTest, TheStrongestGuardWhateverIsStillFree) {
    GuildWarEntries entries = Empty;
    const auto add = [&entries](const char* id, int32_t power, bool isAssigned, bool refuses) {
        const auto entry = std::make_shared<UIGuildWarEntryListElemSource>();
        entry->_member = std::make_shared<UIGuildMemberInfoSource>();
        entry->_member->teamId = id;
        entry->_fortress = std::make_shared<GuildWarFortressSchema>();
        entry->_fortress->bp = power;
        entry->_entryState = std::make_shared<GuildWarEntryStateSchema>();
        entry->_entryState->refuseAssign = refuses;
        entry->_assigned = isAssigned;
        entries.push_back(entry);
    };
    add("posted", 90, true, false);
    add("weak", 10, false, false);
    add("strong", 70, false, false);
    add("unwilling", 99, false, true);
    add("posted, unwilling", 80, true, true);
    add("no fort", 0, false, false);
    add("middling", 40, false, false);
    // Three places yield two names and one place yields none, which fits "posted" (90) filling a
    // place already. "posted, unwilling" takes none, or "middling" would be missing too.
    EXPECT_EQ(GuildWarMgrView::ChooseGuards(entries, 3), (List<String>{"strong", "middling"}));
    EXPECT_TRUE(GuildWarMgrView::ChooseGuards(entries, 1).empty());
}

}  // namespace game
