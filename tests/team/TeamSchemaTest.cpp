/*
 * Checks how a team is built from the server's answer and what it then says about itself. Most
 * tests read a short JSON text, with balance data beside it where sizes, limits or periods depend
 * on them, and look at the records that result. Reading already sorts out foreign and faulty
 * entries and brings squads to their size. The later tests ask for values that depend on time, and
 * pass the time in, so that they don't hang on the clock.
 */
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/InnRecords.h"
#include "data/PlanRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

class TeamSchemaTest : public AccountFixture {};

// Writes races and not ids, each followed by a space, hence the space at the end of the expected
// texts.
String Ids(const List<Ptr<ActorSchema>>& actors) {
    String text = Empty;
    for (const auto& actor : actors) text += std::to_string(actor->race) + " ";
    return text;
}

}  // namespace

TEST_F(TeamSchemaTest, EachTeamTakesOnlyItsOwnRecordsInTheAnswersOrder) {
    const GameData data;
    const char* answer = R"({
        "actors": [{"_id":"#11","teamId":"#1","race":1}, {"_id":"#21","teamId":"#2","race":2}, {"_id":"#12","teamId":"#1","race":3},
                   {"_id":"#31","teamId":"#3","race":4}, null, {"_id":"#13","teamId":"#1","race":5}],
        "missions": [{"type":4,"teamId":"#3"}, {"type":5,"teamId":"#1"}],
        "raid": {"teamId":"#2","hunterLv":7}})";
    EXPECT_EQ(Ids(Team(1, answer)->actors), "1 3 5 ");
    EXPECT_EQ(Ids(Team(2, answer)->actors), "2 ");
    EXPECT_EQ(Ids(Team(3, answer)->actors), "4 ");
    EXPECT_EQ(Team(3, answer)->missions.front()->type, 4);
    EXPECT_EQ(Team(1, answer)->raid, nullptr);
    EXPECT_EQ(Team(2, answer)->raid->hunterLv, 7);
    // The raid belongs to team 2, so the field stays null here, while GetRaid still gives a record
    // with level 1.
    EXPECT_EQ(Team(1, answer)->GetRaid()->hunterLv, 1);
}

TEST_F(TeamSchemaTest, ItemsGoToTheirHeroOnceForEachPresetOrToTheBag) {
    const GameData data;
    const auto team = Team(1, R"({
        "actors": [{"_id":"#11","teamId":"#1","race":1}],
        "items": [{"_id":"#51","teamId":"#1","actorId":"#11","type":21,"slots":[{"preset":0,"slot":10},{"preset":2,"slot":10}]},
                  {"_id":"#52","teamId":"#1","actorId":"##","type":22},
                  {"_id":"#53","teamId":"#1","actorId":"","type":23},
                  {"_id":"#54","teamId":"#1","actorId":"#99","type":24,"slots":[{"preset":0,"slot":10}]},
                  {"_id":"#55","teamId":"#1","actorId":"#11","type":25,"slots":[{"preset":7,"slot":10}]}]})");
    const auto actor = team->FindActor(Id(11));
    ASSERT_TRUE(actor);
    EXPECT_TRUE(actor->GetEquipItemById(Id(51), 0));
    EXPECT_FALSE(actor->GetEquipItemById(Id(51), 1));
    EXPECT_TRUE(actor->GetEquipItemById(Id(51), 2));
    // Item 51 is worn in presets 0 and 2 but counts once. Item 55 asks for preset 7 and appears
    // neither here nor in the bag, which holds just two items.
    EXPECT_EQ(actor->GetAllPresetEquips().size(), 1u);
    ASSERT_EQ(team->items.size(), 2u);
    EXPECT_EQ(team->items[1]->type, 23);
    // The search by type also finds what a hero wears, as 51 isn't in the bag.
    EXPECT_EQ(team->FindItemByItemType(21)->_id, Id(51));
    EXPECT_EQ(team->FindItemById(Id(54)), nullptr);
    team->RemoveItemById(Id(51));
    // Removing by id concerns the bag; what a hero wears stays on him.
    EXPECT_TRUE(actor->GetEquipItemById(Id(51), 0));
}

TEST_F(TeamSchemaTest, SquadsGetTheSizeThatTheRulesSay) {
    const GameData data{{"TeamBalanceData", R"({"defaultMaxActorNumInSquad": 2, "maxActorNumInSquads": [{"x":10005,"y":1}]})"},
                        {"StageBalanceData", R"({
                            "stageDataMap": {"7": {"stageId":7}, "8": {"stageId":8, "squadConstraint": {"useConstraint":true,"maxActorNum":4,"customMainSquadIdx":20003}}},
                            "missionSetDatas": [{"missionDatas": [{"missionType":5,"stageIdsByDegree":[7]}]}],
                            "flagPvpNormalData": {"breakIntoNum": 2}})"}};
    // A squad is cut or filled up with empty places: index 0 goes from 5 to the default of 2, and
    // index 3 from 1 to 3, its own number. 10005 is mission type 5 and has a size of its own,
    // while 10006 has no mission in the data and keeps its 3. Stage 8 is reached by its custom
    // index as well as by 100000000 + 8.
    struct {
        int idx, before;
        size_t after;
    } cases[] = {
        {0, 5, 2},          // the account's main squad
        {3, 1, 3},          // one of the numbered ones
        {7, 5, 5},          // an index that means nothing
        {10005, 3, 1},      // a mission's
        {10006, 3, 3},      // a mission that the data don't know
        {20003, 1, 4},      // a stage's own
        {100000008, 1, 4},  // a stage's, by its id
    };
    for (const auto& c : cases) {
        std::string slots;
        for (int i = 0; i < c.before; ++i) slots += (i ? "," : "") + std::string(R"({"actorId":"#)") + std::to_string(i + 11) + "\"}";
        const auto team = Team(1, R"({"squads":[{"teamId":"#1","idx":)" + std::to_string(c.idx) + R"(,"slots":[)" + slots + "]}]}");
        const auto squad = team->GetSquad(c.idx);
        ASSERT_TRUE(squad);
        EXPECT_EQ(squad->slots.size(), c.after) << c.idx;
        EXPECT_EQ(squad->GetActorNum(), std::min(c.before, int(c.after))) << c.idx;
        EXPECT_EQ(team->FindControlActorId(c.idx), Id(11)) << c.idx;  // nobody was in control
    }
    // One reserve was sent and breakIntoNum is 2, so the second place is added with the null id.
    const auto flag = Team(1, R"({"squads":[{"teamId":"#1","idx":14,"slots":[],"breakIntoSlots":["#5"]}]})")->GetSquad(14);
    ASSERT_EQ(flag->breakIntoSlots.size(), 2u);
    EXPECT_EQ(flag->breakIntoSlots[0], Id(5));
    EXPECT_EQ(flag->breakIntoSlots[1], Global::NullObjectId);
}

TEST_F(TeamSchemaTest, OneBadEntryDoesNotCostTheRestOfTheAccount) {
    const GameData data{{"ChessBalanceData", R"({"initialActorDatas": [{"race":3,"level":1,"cardNum":2}]})"}};
    // Has to exist before the team is read, since the complaint about the entry with type 0 is
    // logged while reading.
    const LogCapture log;
    const auto team = Team(1, R"({"flagPvpEntries":[{"teamId":"#1","type":0},{"teamId":"#1","type":2,"tier":4}]})");
    EXPECT_EQ(team->flagPvpEntries.size(), 1u);
    EXPECT_EQ(team->FindFlagPvpEntry(2)->tier, 4);
    EXPECT_TRUE(log.Has("no league"));
    // What the answer lacks is as a beginner has it.
    EXPECT_EQ(team->inn->teamId, Id(1));
    EXPECT_EQ(team->FindChessActorByRaceType(3)->cardNum, 2);
    // The team needs a record of its own: if it shared the one in the balance data, progress in
    // the game would change the table for everybody.
    EXPECT_NE(team->FindChessActorByRaceType(3), ChessRows().initialActorDatas[0]);
}

TEST_F(TeamSchemaTest, LentHeroesComeAndGoAndDontCount) {
    const GameData data;
    const auto team = Team(1, R"({"actors":[{"_id":"#11","teamId":"#1","race":1}]})");
    const auto stage =
        Read<StageData>(R"({"squadConstraint":{"useConstraint":true,"predefinedActorDatas":[{"actor":{"race":8}},{"actor":{"race":9}}]}})");
    EXPECT_TRUE(team->SetupPredefinedSquad(stage.get()));
    // The second call must replace the lent heroes and their squad, not add them once more.
    EXPECT_TRUE(team->SetupPredefinedSquad(stage.get()));
    EXPECT_EQ(Ids(team->actors), "1 8 9 ");
    EXPECT_EQ(team->squads.size(), 1u);
    EXPECT_EQ(team->FindControlActorId(-1), Global::CreatePredefinedActorId(0));
    EXPECT_EQ(team->GetOwnActorCount(), 1);
    EXPECT_TRUE(team->FindActorByRaceType(8));
    EXPECT_FALSE(team->FindOwnActorByRaceType(8));
    // Without a stage there is nobody to lend: the call gives false and sends home those who came
    // before.
    EXPECT_FALSE(team->SetupPredefinedSquad(nullptr));
    EXPECT_EQ(Ids(team->actors), "1 ");
}

TEST_F(TeamSchemaTest, EnergyRegeneratesToItsMaximum) {
    const GameData data{
        {"TeamBalanceData", R"({"maxEnergyBase":10,"maxEnergyIncPerLevel":1,"maxEnergyLimit":100,"rechargeEnergyTime":300})"}};
    // At level 1 the maximum is 10 and a point takes 300. After 650 two points have come, 5 + 2 =
    // 7, and the third is due in 900 - 650 = 250. Energy above the maximum is kept but doesn't
    // grow. If the time lies 1000 before the last change, nothing is gained and the wait is 300 +
    // 1000.
    struct {
        int energy;
        int64_t elapsed;
        int now;
        int64_t remained;
    } cases[] = {{5, 650, 7, 250}, {5, 0, 5, 300}, {5, 100000, 10, 0}, {12, 650, 12, 0}, {5, -1000, 5, 1300}};
    for (const auto& c : cases) {
        TeamSchema team;
        team.level = 1;
        team.energy = c.energy;
        team.lastEnergyTime = 1000000;
        EXPECT_EQ(team.GetCurEnergy(1000000 + c.elapsed), c.now) << c.elapsed;
        EXPECT_EQ(team.GetRemainedEnergyTime(1000000 + c.elapsed), c.remained) << c.elapsed;
    }
}

TEST_F(TeamSchemaTest, TimesInNumberListsHaveUnsignedLowWords) {
    // A time is stored as two 32-bit numbers, the high one first. The low word -1 stands for
    // 0xFFFFFFFF, so 1 and -1 make 0x1FFFFFFFF; adding it with its sign would give 0xFFFFFFFF
    // instead.
    const auto team = Read<TeamSchema>(R"({"achievementSets":[3,1,-1,2,-2147483648], "gotchas":[300,4,1,-1]})");
    EXPECT_EQ(team->FindAchievementSetLastResetTime(3), 0x1FFFFFFFFll);
    EXPECT_EQ(team->FindAchievementSetStartTime(3), 0x280000000ll);
    EXPECT_EQ(team->FindAchievementSetStartTime(4), 0);
    EXPECT_EQ(team->FindGotchaLastPickTimeById(300), 0x1FFFFFFFFll);
}

TEST_F(TeamSchemaTest, MailIsAddedOnceAndGoesWhenItsTimeIsOver) {
    TeamSchema team;
    const auto fresh =
        Read<TeamSchema>(R"({"mails":[{"_id":"#1","teamId":"#1","expire":100},{"_id":"#1","teamId":"#1"},{"_id":"#1","tag":"Notice"},
                                                     {"_id":"#2","teamId":"#1","expire":0},{"_id":"#3","teamId":"#1","expire":99}]})");
    team.AddNewMails(fresh->mails);
    team.AddNewMails(fresh->mails);
    EXPECT_EQ(team.mails.size(), 4u);  // a notice is no mail of the same id
    // Of the four, just the mail with expire 99 goes. One that expires at 100 is still there at
    // 100, and an expire of 0 sets no limit.
    team.RemoveOldMails(100);
    EXPECT_EQ(team.mails.size(), 3u);
    EXPECT_TRUE(team.FindMailByKey(Id(1)));
    team.RemoveNoticeMails();
    EXPECT_EQ(team.mails.size(), 2u);
}

TEST_F(TeamSchemaTest, MissionBattlesCountWithinTheirPeriod) {
    // The plan's hours are reckoned in the server's time zone, so it is fixed for the day numbers
    // below to fit.
    TimeUtil::SetServerTimeZoneOffset(0);
    constexpr int64_t hour = 3600000, day = 24 * hour;
    const GameData data{{"StageBalanceData", R"({"missionSetDatas":[{"missionDatas":[{"missionType":5,"maxBattleCnt":3,
        "plan":{"repeatType":1,"startDate":-1,"timeRanges":[{"start":36000000,"end":43200000}]}}]}]})"}};
    MissionSchema mission;
    mission.type = 5;
    mission.battleCnt = 2;
    mission.battleCntResetTime = 100 * day + 11 * hour;
    // The plan is open from 10 to 12 o'clock. Two of three battles are used, so one remains, even
    // after closing and on the next morning at 9. The new period begins at 10 sharp and gives back
    // all three. With true as the last argument the hours outside the plan count as zero.
    struct {
        int64_t now;
        int open, closed;
    } cases[] = {{100 * day + 11 * hour, 1, 1}, {100 * day + 13 * hour, 1, 0}, {101 * day + 9 * hour, 1, 0}, {101 * day + 10 * hour, 3, 3}};
    for (const auto& c : cases) {
        EXPECT_EQ(TeamSchema::GetRemainedMissionBattleCnt(mission, c.now, false), c.open) << c.now / hour;
        EXPECT_EQ(TeamSchema::GetRemainedMissionBattleCnt(mission, c.now, true), c.closed) << c.now / hour;
    }
}

}  // namespace game
