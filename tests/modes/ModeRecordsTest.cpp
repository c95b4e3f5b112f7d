/*
 * Checks what the mode records answer from their own fields together with rows of balance data.
 * The tests fill records from JSON or by hand, and those about periods pass the time in, so the
 * real clock doesn't matter. WithPlan writes the daily plan wherever a row says DAILY. A stored
 * reset time then decides whether the counters beside it still hold or belong to a period that has
 * passed.
 */
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/WorldBossRecords.h"
#include "tests/team/AccountFixture.h"

namespace game {

namespace {

// In milliseconds, like the plans: 86400000 there is one Day.
constexpr int64_t Hour = 3600000, Day = 24 * Hour;
// All plans here begin anew at midnight.
constexpr const char* Daily = R"({"repeatType":1,"startDate":-1,"timeRanges":[{"start":0,"end":86400000}]})";

std::string WithPlan(std::string json) {
    // Replaces the five letters wherever they stand. The plan's own text must not contain DAILY,
    // or the search would find it again and never end.
    for (size_t at; (at = json.find("DAILY")) != std::string::npos;) json.replace(at, 5, Daily);
    return json;
}

}  // namespace

/// What the records of modes answer, by rows of their data.
class ModeRecords : public AccountFixture {
protected:
    // Without an offset midnight falls on whole multiples of Day, which the times below count on.
    ModeRecords() { TimeUtil::SetServerTimeZoneOffset(0); }
};

TEST_F(ModeRecords, TheRaidOfficePaysForTheLastPeriod) {
    const std::string rows = WithPlan(R"({"raidOfficeResetPlan":DAILY})");
    const GameData data{{"ArenaBalanceData", rows}};
    struct {
        const char* raid;
        int64_t lastReset;
        bool pays;
    } cases[] = {
        {R"({"officeSlots":[{"slotId":1,"actorId":"#7"}]})", 10 * Day - 1, true},  // the server will count it
        {R"({"officeSlots":[{"slotId":1,"actorId":"##"}],"lastOfficeSlotNum":3})", 10 * Day - 1, false},
        {R"({"officeSlots":[{"slotId":1,"actorId":"#7"}]})", 10 * Day, false},
        {R"({"lastOfficeSlotNum":1})", 10 * Day, true},
    };
    for (const auto& c : cases) {
        const auto raid = Read<RaidSchema>(c.raid);
        raid->lastOfficeResetTime = c.lastReset;
        // The period began at 10 * Day. A reset before that makes the slots those of the last
        // period: one with an actor pays, while an empty one doesn't, whatever older number is
        // stored. A reset at 10 * Day is already this period's, so only the stored number counts
        // and filled slots must wait.
        EXPECT_EQ(raid->CanGetOfficeReward(10 * Day + Hour), c.pays) << c.raid;
    }
}

TEST_F(ModeRecords, RaidCardsAndOfficeSlotsStandOnce) {
    RaidSchema raid;
    raid.AssignActorToOfficeSlot(2, Id(7));
    // Taking the actor out empties the slot but keeps it, and an empty slot must not be found by
    // the null id it holds.
    raid.AssignActorToOfficeSlot(2, Global::NullObjectId);
    EXPECT_EQ(raid.officeSlots.size(), 1u);
    EXPECT_FALSE(raid.FindOfficeSlotByActorId(Id(7)));
    EXPECT_FALSE(raid.FindOfficeSlotByActorId(Global::NullObjectId));
    const auto card = Read<RaidCardSchema>(R"({"id":"a"})");
    EXPECT_TRUE(raid.AddCard(card));
    EXPECT_FALSE(raid.AddCard(Read<RaidCardSchema>(R"({"id":"a"})")));
    EXPECT_TRUE(raid.DeleteCard("a"));
    EXPECT_FALSE(raid.DeleteCard("a"));
}

TEST_F(ModeRecords, RaidsHaveSoManyJoinsADay) {
    const GameData data{
        {"ArenaBalanceData",
         R"({"raidCardCommon":{"dailyFreeJoinCount":3,"dailyFreeSearchCount":1,"dailyPaidJoinTicketCount":2,"dailyPaidSearchCount":1}})"}};
    struct {
        const char* raid;
        int32_t joins, tickets;
        bool searches;
    } cases[] = {{R"({"freeJoinCount":1,"paidJoinTicketCount":4})", 6, 2, true},
                 {R"({"freeJoinCount":5,"paidJoinTicketCount":1,"paidJoinTicketBuyCount":3,"freeSearchCount":1})", 1, -1, true},
                 {R"({"freeSearchCount":2,"paidSearchCount":1})", 3, 2, false}};
    // First: 3 - 1 free joins and 4 tickets make 6. Second: five free joins used of three count as
    // none left, not as -2, so the one ticket remains; the tickets still to buy do go below zero,
    // 2 - 3 = -1. A search is left as long as either the free or the paid one is unused.
    for (const auto& c : cases) {
        const auto raid = Read<RaidSchema>(c.raid);
        EXPECT_EQ(raid->GetRemainedJoinCount(), c.joins) << c.raid;
        EXPECT_EQ(raid->GetRemainedPaidJoinTicketBuyCount(), c.tickets) << c.raid;
        EXPECT_EQ(raid->HasRemainedSearchCount(), c.searches) << c.raid;
    }
}

TEST_F(ModeRecords, ARaidIsOpenToWhoMeetsAllThatItAsks) {
    const GameData data{{"ArenaBalanceData", R"({"raidCards":[{"type":6,"degrees":[{"degree":1},{"degree":2,"requirements":[
                            {"type":"TeamLevel","teamLevel":20},{"type":"HunterLv","hunterLv":4}]}]}]})"},
                        {"AchievementBalanceData", R"({"achievementSetDatas":[{"type":1,"achievementDatas":[{"aid":8}]}]})"}};
    const auto team = Read<TeamSchema>(R"({"_id":"#1","level":20,"actors":[{"_id":"#7","race":3,"grade":4,"awkLevel":2}]})");
    RaidSchema raid;
    const auto meets = [&](const char* requirement, int32_t power = 0) {
        return raid.CheckRequirement(*Read<RaidRequirementData>(requirement), *team, power);
    };
    raid.hunterLv = 3;
    EXPECT_TRUE(meets(R"({"type":"ActorGrade","actorRaceType":3,"actorGrade":4})"));
    EXPECT_FALSE(meets(R"({"type":"ActorGrade","actorRaceType":3,"actorGrade":5})"));
    // Grade 0 would suit anybody, but there is no actor of race 4.
    EXPECT_FALSE(meets(R"({"type":"ActorGrade","actorRaceType":4,"actorGrade":0})"));
    EXPECT_TRUE(meets(R"({"type":"ActorAwkLevel","actorRaceType":3,"actorAwkLevel":2})"));
    // 8 is in the data but not achieved, 9 isn't even there; neither counts as met.
    EXPECT_FALSE(meets(R"({"type":"Achievement","aid":8})"));
    EXPECT_FALSE(meets(R"({"type":"Achievement","aid":9})"));
    EXPECT_TRUE(meets(R"({"type":"HeroBattlePower","battlePower":100})", 100));
    EXPECT_FALSE(meets(R"({"type":"HeroBattlePower","battlePower":100})", 99));
    EXPECT_TRUE(meets(R"({"type":77})"));  // the server decides

    const auto game = [](int32_t type, int32_t degree) { return GameType::Make(GameCategoryType::Raid, type, degree); };
    // Degree 1 asks nothing. Degree 2 wants team level 20, which is met, and hunter level 4, which
    // at 3 is not. Degree 3 and type 5 have no row and stay shut.
    EXPECT_TRUE(raid.CanPlay(game(6, 1), *team));
    EXPECT_FALSE(raid.CanPlay(game(6, 2), *team));
    EXPECT_FALSE(raid.CanPlay(game(6, 3), *team));
    EXPECT_FALSE(raid.CanPlay(game(5, 1), *team));
    raid.hunterLv = 4;
    EXPECT_TRUE(raid.CanPlay(game(6, 2), *team));
}

TEST_F(ModeRecords, AWorldBossFallsSoManyTimesAPeriod) {
    // The season is open from 10 * Day up to, but not including, 12 * Day, with a new round at
    // midnight.
    const std::string rows = WithPlan(R"({"worldBossDatas":[{"season":3,"maxSuccessCnt":2,"resetPlan":DAILY,"roundPlan":DAILY,
        "openPlan":{"repeatType":0,"startDate":864000000,"endDate":1036800000,"timeRanges":[{"start":0,"end":172800000}]}}]})");
    const GameData data{{"ArenaBalanceData", rows}};
    struct {
        int32_t successes;
        int64_t reset;
        int32_t left;
    } cases[] = {{1, 11 * Day, 2}, {1, 11 * Day + 1, 1}, {5, 11 * Day + 1, 0}};
    // A reset time of exactly midnight still counts as the period before, so both successes are
    // left; one millisecond later the stored count holds. Five of two leaves 0, not less, and a
    // season without a row leaves 0 too.
    for (const auto& c : cases) {
        WorldBossEntrySchema entry;
        entry.season = 3;
        entry.successCnt = c.successes;
        entry.successCntResetTime = c.reset;
        EXPECT_EQ(entry.GetRemainedSuccessCount(11 * Day + Hour), c.left) << c.successes;
        entry.season = 4;
        EXPECT_EQ(entry.GetRemainedSuccessCount(11 * Day + Hour), 0);
    }
    const auto boss = Read<WorldBossSchema>(R"({"season":3,"rounds":[{"round":0,"score":10},{"round":1,"score":20}]})");
    struct {
        int64_t now;
        bool isOpen;
        int32_t score;
    } times[] = {{10 * Day - 1, false, 0}, {10 * Day, true, 10}, {12 * Day - 1, true, 20}, {12 * Day, false, 0}};
    for (const auto& c : times) {
        EXPECT_EQ(boss->IsOpen(c.now), c.isOpen) << c.now / Hour;
        EXPECT_EQ(boss->GetScore(c.now), c.score) << c.now / Hour;
    }
}

TEST_F(ModeRecords, AManorKnowsItsSlotsTowersAndBattles) {
    const std::string rows = WithPlan(R"({"maxBattleCnt":5,"mercenarySlotCount":3,"resetPlan":DAILY,
        "manors":[{"type":1}],"towers":[{"type":1,"cost":10},{"type":2,"cost":7}]})");
    const GameData data{{"ManorDefenseBalanceData", rows}};
    const auto manors = Read<ManorDefenseSchema>(R"({"battleCnt":7,"manors":[{"type":1,"mercSlots":[4,0],"usedActorIds":["#7"]}],
        "mercs":[{"type":4}]})");
    // Unlike the boss's, a reset at exactly midnight belongs to the day it begins: the 7 battles
    // count against the 5 allowed until 11 * Day.
    manors->battleCntResetTime = manors->manors[0]->resetTime = 10 * Day;
    EXPECT_EQ(manors->GetRemainedBattleCount(10 * Day + Hour), 0);
    EXPECT_EQ(manors->GetRemainedBattleCount(11 * Day), 5);
    EXPECT_EQ(manors->FindMercenary(4)->GetApparentLevel(), 1);

    const auto manor = manors->GetManor(1);
    EXPECT_EQ(manor->GetUsedActorIds(10 * Day + Hour).size(), 1u);
    EXPECT_EQ(manor->GetUsedActorIds(11 * Day).size(), 0u);
    // Three slots less the one with mercenary 4; the 0 is an empty slot.
    EXPECT_EQ(manor->GetAssignableMercenarySlotCount(), 2);
    EXPECT_EQ(manor->GetAssignedMercenarySlot(4), 0);
    EXPECT_EQ(manor->GetAssignedMercenarySlot(7), -1);
    EXPECT_TRUE(manor->IsAssignedMercenary(4));
    EXPECT_FALSE(manor->IsAssignedMercenary(7));
    // Asking for a manor that isn't there yet adds it, and asking again gives the same one, so
    // there are two now and not three.
    EXPECT_EQ(manors->GetManor(2), manors->GetManor(2));
    EXPECT_EQ(manors->manors.size(), 2u);

    const auto layout = manor->GetLayout(3);
    // A second tower of type 1 takes the place of the first and goes to the end, so 2, 99 and 1
    // remain. 99 has no row and costs nothing: 7 + 10 = 17.
    for (const int32_t type : {1, 2, 99, 1}) layout->AddTower(Read<TowerLayoutSchema>(R"({"type":)" + std::to_string(type) + "}"));
    EXPECT_EQ(manor->GetLayout(3)->towers.size(), 3u);
    EXPECT_EQ(layout->towers[2]->type, 1);
    EXPECT_EQ(layout->GetCurrentCost(), 17);
}

TEST_F(ModeRecords, MinigamesBeginAnewWithTheirPeriod) {
    const std::string rows = WithPlan(R"({"knifeHit":{"miniGamePlan":DAILY}})");
    const GameData data{{"MiniGameBalanceData", rows}};
    using enum MiniGameSchema::CanGetDailyJoinRewardResultType;
    const auto game = Read<MiniGameSchema>(R"({"type":13,"challengeCnt":2,"isJoinRewardGained":true})");
    game->challengeCntResetTime = 10 * Day + Hour;
    // One millisecond before midnight is the same period: nothing may change, the stored time
    // included.
    game->ResetByTime(11 * Day - 1);
    EXPECT_EQ(game->CanGetDailyJoinRewards(), AlreadyGained);
    EXPECT_EQ(game->challengeCntResetTime, 10 * Day + Hour);
    game->isJoinRewardGained = false;
    EXPECT_EQ(game->CanGetDailyJoinRewards(), Ok);
    // In the new period the challenges are gone, and the stored time becomes the start of the
    // period, not the moment of asking.
    game->ResetByTime(11 * Day + Hour);
    EXPECT_EQ(game->challengeCntResetTime, 11 * Day);
    EXPECT_EQ(game->CanGetDailyJoinRewards(), NotChallenged);
    EXPECT_EQ(MiniGameSchema().CanGetDailyJoinRewards(), NoData);
}

}  // namespace game
