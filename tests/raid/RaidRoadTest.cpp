/*
 * Plays raids from the camp through the real screens: rising by sweeping, setting out alone, and
 * stepping out of a friend's room. Do runs a script of one command per line and returns an empty
 * string when all of them went through, so any other text is the failure. Each test begins with
 * GoToCampAsWorkbench, and what the scripts can't see is asked from Team(), the network service or
 * ArenaManager.
 */
#include <set>

#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "screens/room/ArenaManager.h"
#include "tests/startup/RoadFixture.h"

namespace game {

class RaidRoadTest : public RoadFixture {};

TEST_F(RaidRoadTest, WhoeverRisesBySweepingFindsAHarderOneAtOnce) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open RaidView"), "");
    // One sweep need not be enough for level 2, so it is repeated until the level is reached. The
    // limit of five raids keeps a reward that never comes from looping forever.
    for (int32_t raids = 0; Team().GetRaid()->hunterLv < 2; ++raids) {
        ASSERT_LT(raids, 5);
        ASSERT_EQ(Do("wait \"Find a raid\"\n sleep 1\n tap \"Find a raid\"\n wait \"Difficulty 1\"\n wait Sweep\n sleep 1\n tap Sweep\n "
                     "wait Yes\n sleep 1\n tap Yes\n wait \"Put away\"\n sleep 1\n tap \"Put away\""),
                  "");
    }
    EXPECT_EQ(Do("wait \"New Night Watch level\"\n sleep 1\n tap \"On we go\""), "");
    EXPECT_EQ(Do("wait \"Find a raid\"\n sleep 1\n tap \"Find a raid\"\n wait \"Difficulty 2\""), "");
}

TEST_F(RaidRoadTest, WhoeverGoesAloneFindsHisOtherHeroesInAllPlaces) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open RaidView\n wait \"Find a raid\"\n sleep 1\n tap \"Find a raid\"\n wait SetOut\n sleep 1\n tap SetOut\n wait Solo\n "
                 "sleep 1\n tap Solo\n wait RaidRoomView 30"),
              "");
    // Counts different heroes and not entries, since the set drops an _id that occurs twice.
    // Before the game's info has arrived the count is 0, and entries without an actor are skipped.
    const auto heroes = [] {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        std::set<String> ids;
        for (const auto& entry : arena && arena->GameInfo() ? arena->GameInfo()->entries : List<Ptr<Arena_GameEntryInfo>>(Empty))
            if (entry->actorInfo) ids.insert(entry->actorInfo->_id);
        return ids.size();
    };
    // The entries arrive some time after the room has opened, so they are polled for up to 100 *
    // 0.1 = 10 seconds.
    for (int i = 0; i < 100 && heroes() < 4; ++i) ASSERT_EQ(Do("sleep 0.1"), "");
    EXPECT_EQ(heroes(), 4u);

    // The back key leads where the report's button does: to the field, where he can try again.
    EXPECT_EQ(Do("tap \"Off we go\"\n wait BattleView 60\n sleep 5\n over lost\n wait OnlyBack 90\n sleep 3\n key escape\n "
                 "wait \"Once more\" 30\n wait RaidFinaleView 1"),
              "");
}

TEST_F(RaidRoadTest, AFriendWaitsForWhoeverStepsOut) {
    GoToCampAsWorkbench();
    EXPECT_EQ(Do("wait \"Asked to join a raid\"\n sleep 1\n tap \"Asked to join a raid\"\n wait Join\n sleep 1\n tap Join\n "
                 "wait RaidRoomView 30\n sleep 2"),
              "");
    // Asks for the invitations afresh while he sits in the friend's room, where the one he
    // accepted must not be offered again. Once he has left, it must return.
    ArenaManager::Instance().SyncInvitation(true);
    EXPECT_EQ(Do("sleep 2"), "");
    EXPECT_FALSE(ArenaManager::Instance().HasInvitations()) << "he has come already";
    EXPECT_EQ(Do("key escape\n wait \"Asked to join a raid\" 30"), "");
}

}  // namespace game
