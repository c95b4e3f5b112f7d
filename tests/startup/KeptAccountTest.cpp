#include "sandbox/Battles.h"
#include "tests/adventure/RoadWalker.h"

namespace game {

/// What a page changes by itself, and the servers don't hear of, is gone with the next sign-in. Who adds a deed to the game adds it here.
TEST_F(RoadWalker, TheNextSignInBringsWhatHasBeenDone) {
    Battles::shortest = 0;  // these are won at once
    GoToCampAsWorkbench();
    breath = std::chrono::microseconds(500);
    constexpr const char* Deeds[] = {
        // buy
        "counter Honor\n wait \"Buttons\"\n sleep 1\n tap \"Buttons\"\n wait More\n sleep 1\n tap Buy\n gone More",
        "counter Costume\n wait \"Two Cups\"\n sleep 1\n tap \"Two Cups\"\n sleep 1\n tap Buy\n wait Yes\n sleep 1\n tap Yes\n gone Yes",
        // what makes heroes stronger: polish up to a level that a deed counts, gear, the forge
        "open HeroView\n wait Growth\n sleep 1\n tap Growth\n wait \"Keg of polish\"\n sleep 1\n hold \"Keg of polish\" 6\n sleep 1",
        "open HeroView\n wait Gear\n sleep 1\n tap Gear\n wait \"Wear the best\"\n sleep 1\n tap \"Wear the best\"\n sleep 1",
        "forge Enchant\n wait Strengthen\n sleep 1\n tap Strengthen\n sleep 1",
        // those who go out, and who is back
        "open SquadView\n wait \"Best\"\n sleep 1\n tap \"Best\"\n sleep 0.5\n tap \"Ready\"\n sleep 1",
        "open ExpeditionView\n wait \"Fetch them home\"\n tap Fetch\n wait \"Put away\"\n tap \"Put away\"",
        "mission 3\n wait Go\n sleep 1\n tap Go\n wait BattleView\n sleep 2\n over\n wait ReportView\n sleep 4",
        "mission 3\n wait Go\n sleep 1\n tap Go\n wait BattleView\n sleep 2\n over lost\n wait ReportView\n sleep 4",
        "open AdventMissionView\n wait \"Meet the guest\"\n sleep 1\n tap \"Meet the guest\"\n wait BattleView\n sleep 2\n over\n"
        "wait ReportView\n sleep 4",
        "open ManorDefenseView\n wait Choose\n sleep 1\n tap Choose\n wait Fill\n sleep 1\n tap Fill\n sleep 1\n key escape\n"
        "wait Go\n sleep 1\n tap Go\n wait BattleView\n sleep 2\n over\n wait ReportView\n sleep 4",
        // what waits for them
        "open AchievementView\n wait \"Take from all pages\"\n sleep 1\n tap \"Take from all pages\"\n sleep 1",
        "open UIMailBoxPopup\n wait \"Take all\"\n sleep 1\n tap \"Take all\"\n wait \"Put away\"\n sleep 0.5\n tap \"Put away\"",
        // others
        "house\n sleep 1",
        "open GuildMgrView\n wait \"The house\"\n sleep 1\n tap \"The house\"\n wait \"Leave the house\"\n sleep 1\n"
        "tap \"Leave the house\"\n wait \"Stay\"\n sleep 1\n tap \"Leave\"\n gone \"Stay\"\n sleep 1",
        "open FriendView\n wait GreetAll\n sleep 1\n tap GreetAll\n sleep 1",
    };
    for (const std::string deed : Deeds) {
        EXPECT_EQ(Do(deed), "") << deed;
        UIPopupBase::CloseAllPopup();
        EXPECT_EQ(Do("open CampView\n sleep 0.5\n kept"), "") << "after\n" << deed;
    }
}

}  // namespace game
