/*
 * Builds small rule tables, mostly from JSON text, and checks the answers they give about
 * achievements, medals, draws, daily rewards, inn dialogs, notebook conditions and special quests.
 * The achievement test calls PostProcess between reading and asking, since that step also checks
 * the rows; the other tables are asked straight away. Duplicate keys are met in two ways:
 * achievements and gotchas refuse them by throwing, while special quests let the later row take
 * the key.
 */
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/EventRecords.h"
#include "data/GameType.h"
#include "data/GotchaRecords.h"
#include "data/HuntersNotebook.h"
#include "data/InnRecords.h"
#include "data/MedalUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(AchievementRules, ChallengesBelongToTheHeroTheyCount) {
    // Row 9 names the achievements 50, 7 and 8. No row has the number 50, so 9 goes to the race of
    // the next one, 7, which is race 3, although 7 stands after it in the list. Row 10 names
    // nothing but 50 and row 11 has no race, so neither adds an entry and the map holds just races
    // 3 and 4.
    const auto data = FromJson<AchievementBalanceData>(R"({"achievementSetDatas":[
        {"type":"ActorChallengeAchievement","achievementDatas":[
            {"aid":9,"type":21,"cond":{"completedAchievementIds":[50,7,8]}}, {"aid":7,"type":1,"cond":{"raceType":3}},
            {"aid":8,"type":1,"cond":{"raceType":4}}, {"aid":10,"type":21,"cond":{"completedAchievementIds":[50]}}, {"aid":11,"type":1,"cond":{}}]},
        {"type":"HiddenAchievement","achievementDatas":[{"aid":2,"type":4,"cond":{"areaId":1,"order":2,"count":3}},{"aid":3,"type":31,"cond":{"areaId":1}}]}]})");
    data->PostProcess();
    // The sorted list spans the sets: number 2 comes first although its set is the second.
    EXPECT_EQ(data->GetCachedSortedAchievementDatas()[0]->aid, 2);
    const auto& challenges = data->GetCachedActorChallengeAchievementDataMap();
    ASSERT_EQ(challenges.size(), 2u);
    EXPECT_EQ(challenges.Find(3)->completeAchievementData[0]->aid, 9);
    EXPECT_EQ(challenges.Find(3)->achievementDatas[0]->aid, 7);
    EXPECT_TRUE(challenges.Find(4)->completeAchievementData.empty());
    EXPECT_EQ(data->FindWorldPointClearAchievementData(1, 2, 3)->aid, 2);
    EXPECT_EQ(data->FindAchievementSetDataById(3)->type, int32_t(AchievementSetType::HiddenAchievement));
    EXPECT_ANY_THROW(data->AddAchievementSetData(std::make_shared<AchievementSetData>(*data->achievementSetDatas[0])));
    // Number 7 is already taken in the first set. Numbers must be unique across sets, so building
    // the caches again has to throw.
    data->achievementSetDatas[1]->achievementDatas[0]->aid = 7;
    EXPECT_ANY_THROW(data->PostProcess());
}

TEST(MedalRules, NumbersGradesAndOrder) {
    // The number packs category, sub type and grade: 4 * 2^24 + 1234 * 2^8 + 3 = 67108864 + 315904
    // + 3.
    EXPECT_EQ(MedalUtil::Make(4, 1234, 3), 67424771);
    EXPECT_EQ(MedalUtil::GetSubType(67424771), 1234);
    const auto data = FromJson<MedalBalanceData>(
        R"({"datas":[{"category":2,"grades":[{"grade":1,"reqRank":1},{"grade":2,"reqRank":10},{"grade":3,"reqRank":100},{"grade":9,"reqRank":-1}]}]})");
    // A rank gets the first grade whose reqRank it does not exceed: 5 is past 1 but within 10, so
    // grade 2, while 101 is past the last cut. The row with -1 is no cut; rank 0 reaches it when
    // the flag is set.
    struct {
        int32_t rank;
        bool all;
        int32_t grade;
    } ranks[] = {{1, false, 1}, {5, false, 2}, {100, false, 3}, {101, false, -1}, {0, false, -1}, {0, true, 9}};
    for (const auto& c : ranks) EXPECT_EQ(data->datas[0]->GetAvailableGrade(c.rank, c.all), c.grade) << c.rank;
    const auto medal = [](int32_t type, int32_t rank, int64_t expires) {
        return std::make_shared<MedalSchema>(MedalSchema{type, rank, expires});
    };
    const int32_t stored = MedalUtil::Make(2, 7, 200);
    // The grade is worked out anew from the rank, so the stored 200 gives way to 2 while sub type
    // 7 stays. A medal still counts at the very tick it expires, and rank 500 lies beyond the last
    // cut and earns nothing.
    EXPECT_EQ(data->GetAvailableMedals(1000, {medal(stored, 5, 1000), medal(stored, 5, 999), medal(stored, 500, 2000)}),
              (List<int32_t>{MedalUtil::Make(2, 7, 2)}));
    EXPECT_TRUE(data->GetAvailableMedals(0, {medal(stored, 5, 1000)}, {2}).empty());

    const int32_t flag2 = MedalUtil::Make(2, 0, 2), boss1 = MedalUtil::Make(1, 0, 1), survival1 = MedalUtil::Make(3, 0, 1),
                  hero1 = MedalUtil::Make(4, 17, 1);
    // The wanted order is not that of the packed numbers: survival, category 3, goes before boss,
    // category 1. The equal hero medals both stay.
    List<int32_t> medals{flag2, boss1, hero1, survival1, hero1};
    MedalUtil::Sort(medals);
    EXPECT_EQ(medals, (List<int32_t>{survival1, boss1, hero1, hero1, flag2}));
    // Medals of sub type 17 move to the front and the rest keep their order.
    MedalUtil::Sort(medals, 17);
    EXPECT_EQ(medals, (List<int32_t>{hero1, hero1, survival1, boss1, flag2}));
}

TEST(GotchaRules, DrawsTheirSetsAndBoosts) {
    const auto data = FromJson<GotchaBalanceData>(
        R"({"gotchas":[{"gotchaId":1},{"gotchaId":2,"gotchaSetId":9,"costs":[{"type":101},{"type":400,"item":{"type":27300}}]}],
        "gotchaBoosts":[{"boostId":5,"startDate":100,"endDate":200,"gotchaData":{"gotchaId":1}}],"boostExtendDuration":10})");
    EXPECT_EQ(data->FindGotchaSetByName(9)->size(), 1u);
    // The first gotcha has no gotchaSetId; a missing one must not form a set of its own under 0.
    EXPECT_EQ(data->FindGotchaSetByName(0), nullptr);
    EXPECT_EQ(data->FindEventGotchaByCostItemType(27300)->gotchaId, 2);
    // The start belongs to the boost and the end does not. Extending adds 10 at the end alone: 200
    // is then inside, 210 is out, and 99 is still too early.
    struct {
        int64_t time;
        bool extended, found;
    } boosts[] = {{99, true, false}, {100, false, true}, {200, false, false}, {200, true, true}, {210, true, false}};
    for (const auto& c : boosts) EXPECT_EQ(!!data->FindGotchaBoostDataByGotchaIdInTime(1, c.time, c.extended), c.found) << c.time;
    // Apart from its number this is the row accepted below, so the number 1, already in use, is
    // what makes it throw.
    EXPECT_ANY_THROW(data->AddGotchaData(FromJson<GotchaData>(R"({"gotchaId":1,"table":{"groupPacks":[{"groups":[{}]}]}})")));
    EXPECT_ANY_THROW(
        data->AddGotchaData(FromJson<GotchaData>(R"({"gotchaId":3,"table":{"groupPacks":[{"groups":[{}]}]},"guaranteeTable":{}})")));
    // This succeeds just after a row with the same number was refused, so a refused row must leave
    // no trace in the table.
    data->AddGotchaData(FromJson<GotchaData>(R"({"gotchaId":3,"table":{"groupPacks":[{"groups":[{}]}]}})"));
    EXPECT_TRUE(data->FindGotchaData(3));
}

TEST(DailyRewards, OneADayAndThenFromTheStart) {
    const auto data = FromJson<DailyRewardBalanceData>(R"({"rewards":[{"chance":1},{"chance":2}]})");
    // The JSON gives no plan, so one is built by hand that covers each day from hour 0 to 24.
    data->dailyRewardPlan = PlanSchemaUtil::CreateDailyPlan("daily");
    data->dailyRewardPlan->startDate = -1;
    PlanSchemaUtil::AddDailyTimeRange(*data->dailyRewardPlan, 0, 24);
    constexpr int64_t day = PlanSchemaUtil::OneDay;
    int32_t count = 0;
    int64_t time = 0;
    std::string given;
    // The count and time of the last reward carry over between the calls. The second call falls on
    // the same day and gives nothing; the fourth finds both rewards used and begins again with the
    // first, hence "1-21".
    for (const int64_t now : {100 * day + 1, 100 * day + 2, 101 * day + 1, 102 * day + 1}) {
        const Ptr<RewardGenData> reward = data->ProcessDailyReward(count, time, now);
        given += reward ? std::to_string(reward->chance) : "-";
    }
    EXPECT_EQ(given, "1-21");
}

TEST(InnRules, ClosenessBands) {
    const auto data = FromJson<InnBalanceData>(R"({"closenessGradeCut":[30,60,100],"relationDatas":[{"race":3,"targetCloseness":200}],
        "dialogTransitionDatas":[{"curDialogGrade":1,"nextDialogGrade":2},{"curDialogGrade":2,"nextDialogGrade":3,"nextGradeTransitionRate":100},{"curDialogGrade":3}]})");
    // The order is the number of cuts reached, and a rate equal to a cut has reached it.
    struct {
        int32_t rate, order;
    } orders[] = {{29, 0}, {30, 1}, {99, 2}, {100, 3}};
    for (const auto& c : orders) EXPECT_EQ(data->GetInteractionEventOrder(c.rate), c.order);
    // 45 percent: three quarters of the second band's chance.
    MersenneTwister random(3);
    int next = 0;
    // 90 of the target 200 is 45 percent. Measured against the band's upper cut that is 45 / 60 =
    // 0.75, so about 3,000 of 4,000 draws move on to grade 3.
    for (int i = 0; i < 4000; ++i) next += data->GetDialogGrade(3, 90, random) == 3;
    EXPECT_NEAR(next, 3000, 120);
    EXPECT_EQ(data->GetDialogGrade(3, 300, random), 1);  // above every cut the first band holds
    EXPECT_EQ(InnBalanceData().GetDialogGrade(3, 300, random), 0);
}

TEST(HuntersNotebook, ConditionsOnABattle) {
    const auto page =
        FromJson<HuntersNotebookPageData>(R"({"conditions":[{"type":"KillCount","condition":7,"op":"LessThan","compareTo":1}]})");
    HuntersNotebookCheckParam param;
    // A page without conditions has nothing left to fail.
    EXPECT_TRUE(HuntersNotebookPageData().CanComplete(param));
    // Nothing was counted for 7 yet, and a missing count is taken as 0, which is less than 1.
    EXPECT_TRUE(page->CanComplete(param));
    param.killCounts[7] = 1;
    EXPECT_FALSE(page->CanComplete(param));
    page->conditions[0]->type = int32_t(HuntersNotebookConditionType::ShoveCount);
    page->conditions[0]->op = int32_t(HuntersNotebookConditionData_Operation::NotEqualTo);
    EXPECT_FALSE(page->CanComplete(param));
}

TEST(SpecialQuestRules, LaterRowsHoldTheKey) {
    // Both packs have type 1 and both matrices name it, so the second of each must answer. A story
    // is found through the packs it lists, and a type in no story gives null.
    const auto data =
        FromJson<SpecialQuestBalanceData>(R"({"questPacks":[{"questPackType":1,"difficulty":1},{"questPackType":1,"difficulty":2}],
        "questMatrices":[{"matrixId":1,"matrixRows":[{"questPackTypes":[1]}]},{"matrixId":2,"matrixRows":[{"questPackTypes":[1]}]}],
        "stories":[{"race":3,"packs":[{"packType":1}]}]})");
    EXPECT_EQ(data->FindSpecialQuestPackData(1)->difficulty, 2);
    EXPECT_EQ(data->FindSpecialQuestMatrixDataByType(1)->matrixId, 2);
    EXPECT_EQ(data->GetStoryDataByPackType(1)->race, 3);
    EXPECT_EQ(data->GetStoryDataByPackType(2), nullptr);
}

}  // namespace game
