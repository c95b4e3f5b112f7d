/*
 * Checks the page where squads fight guests: which squad comes next when one has fought, whether a
 * festival's words go when the guest's page follows it, and which step is chosen for a strong
 * team. The tests reach the page by written steps and change the team's records directly.
 */
#include "account/team/TeamSaveData.h"
#include "data/MissionRecords.h"
#include "screens/mission/MissionUtil.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

using GuestNightsTest = PagesFixture;

TEST_F(GuestNightsTest, TheNextSquadIsOneThatCanGoBeforeOneThatHasYetToBeChosen) {
    ComeIn();
    EXPECT_EQ(
        Take("open AdventMissionView\nsleep 1\ntap GuestSquad 2\nsleep 1\ntap Choose\nsleep 2\ntap Fill\nsleep 1\ntap Ready\nsleep 2"), "");
    constexpr int32_t First = 5;
    MissionSchema& guest = *Team().GetMission(First);
    guest.usedActorIds = Empty;
    // The squad at index 1, chosen above, is entered as having fought now. From squad 2 the next
    // must then be squad 1.
    for (const auto& slot : Team().GetSquad(MissionUtil::MultiSquadIdx(First, 1))->slots) guest.usedActorIds.push_back(slot->actorId);
    guest.battleCntResetTime = Now();
    EXPECT_EQ(Take("tap GuestSquad 1\nsleep 1\ntap GuestSquad 2\nsleep 1\ntap NextSquad\nsleep 1"), "");
    EXPECT_NE(Words().find("[* Squad 1"), std::string::npos) << Words();
    // Leaving and coming back has the page read the changed record.
    EXPECT_EQ(Take("open CampView\nsleep 1\nopen AdventMissionView\nsleep 1"), "");
    EXPECT_NE(Words().find("Rests till midnight"), std::string::npos) << "tests stand in Greenwich";
}

/// Both are the same page, and its cards the same.
TEST_F(GuestNightsTest, AGuestStaysAlsoWhenAFestivalGoes) {
    ComeIn();
    // The festival has to come first, since what it has written must be gone when the same page
    // shows a guest.
    const std::string ways = "open CampView\nsleep 1\ntap Menu\nsleep 1\ntap ClickChallenge\nsleep 1\n";
    EXPECT_EQ(Take(ways + "tap ClickEventMission\nsleep 2"), "");
    EXPECT_NE(Words().find("Closes in"), std::string::npos);
    EXPECT_EQ(Take(ways + "tap ClickAdventMission\nsleep 2"), "");
    EXPECT_EQ(Words().find("Closes in"), std::string::npos) << Words();
}

TEST_F(GuestNightsTest, WhoeverHasOutgrownHisLastStepBeginsWithOneThatSuitsHim) {
    ComeIn();
    for (const auto& hero : Team().actors) hero->grade = 6, hero->level = 60;  // he has come far since
    // The steps saved here, 0 and 2, both lie below degree 3, and either way the page must choose
    // that one.
    for (const int32_t last : {0, 2}) {                                        // also where weaker friends have fought last, one step below
        for (const auto& guest : StageRows().FindMissionSetData(MissionSetType::Advent)->missionDatas) {
            Team().GetMission(guest->missionType)->degree = 3;
            Session::Instance().TeamSaveData()->SaveLastBattleAdventMission(guest->missionType, last);
        }
        EXPECT_EQ(Take("open CampView\nsleep 1\ntap Menu\nsleep 1\ntap ClickChallenge\nsleep 1\ntap ClickAdventMission\nsleep 2"), "");
        // Degrees count from 0, so 3 is shown as step 4.
        EXPECT_NE(Words().find("[* (ring-choice) | Step 4]"), std::string::npos) << Words();
    }
}

}  // namespace
}  // namespace game
