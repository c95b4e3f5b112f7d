/*
 * Checks when a special quest pack can be seen and accepted, which chapter of a story counts as
 * new, and how quests, week days and matrix rows are picked from the data. The fixture's tests
 * write balance data and the team's records as JSON, build SpecialQuestManager from them and ask
 * it about a pack at a fixed time. The order matters: data first, then records, then
 * CreateManager, then the questions. The SpecialQuestData tests need no manager and call the data
 * types directly.
 */
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/packs/UISpecialQuestPackInfo.h"
#include "tests/adventure/AdventureFixture.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

// In milliseconds, and fixed, so that the times in the cases can be written as distances from it:
// 1699999999600 is 400 ms ago.
constexpr int64_t Today = 1700000000000;

class SpecialQuestTest : protected WithClient, public AdventureFixture {
protected:
    SpecialQuestTest() { Begin("{}"); }
    // The manager was made from this test's team, so it goes with the fixture and the next test
    // doesn't meet it.
    ~SpecialQuestTest() override { SpecialQuestManager::DestroyManager(); }

    Ptr<TeamSchema> team = std::make_shared<TeamSchema>();
};

// Puts the members in front of the closing brace, so json must end with that brace and have a
// member already, or the comma would follow "{".
std::string With(std::string json, const std::string& more) {  // later members win
    return more.empty() ? json : json.insert(json.size() - 1, "," + more);
}

}  // namespace

TEST_F(SpecialQuestTest, APacksStatusFollowsFromItsTimesAndLimits) {
    // The delay of 1000 ms makes the cooldown: finished at 1699999999600, the pack comes again at
    // 1700000000600, which is 600 ms after Today.
    const std::string pack = R"({"questPackType":1,"questPackCategory":1,"acceptDelay":1000,"maxCompleteCount":-1,
        "plan":{"startDate":0,"endDate":9000000000000000,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}})";
    const std::string category =
        R"({"matrixId":1,"matrixType":10,"maxDailyCompletes":1,"maxLiveAccepts":1,"matrixRows":[{"questPackTypes":[1]}]})";
    // The epoch is one second before Today, so the first week runs and its row holds pack 2. Pack
    // 1 has its turn in the second row, and until then no letter is expected for it.
    const std::string weekly =
        R"({"matrixId":14,"matrixType":1,"matrixEpoch":1699999999000,"matrixRows":[{"questPackTypes":[2]},{"questPackTypes":[1]}]})";
    // Left open on purpose: a case adds the number and the brace that closes the plan. An end
    // equal to Today is over already. With an end at 1700000000500 the pack counts as expired 500
    // ms early, because its cooldown lasts until 1700000000600.
    const std::string ends = R"("plan":{"startDate":0,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}],"endDate":)";
    using Single = UISpecialQuestPackInfo::SingleStatus;
    struct {
        const char* what;
        std::string pack, record, matrixRecord, matrix;
        const char* status;  // Accepted, Cooldown, eXpired, Visible, +: acceptable; w: its paper says when it comes again
    } cases[] = {
        {"fresh", "", "", "", category, "V+"},
        {"accepted", "", R"("lastAcceptTime":5)", "", category, "AV"},
        {"waiting", "", R"("lastFinishTime":1699999999600)", "", category, "CVw"},
        {"over", ends + "1700000000000}", "", "", category, "X"},
        {"over while it is played", ends + "1700000000000}", R"("lastAcceptTime":5)", "", category, "AXV"},
        {"waits past its end", ends + "1700000000500}", R"("lastFinishTime":1699999999600)", "", category, "XVw"},
        {"enough for today", "", "", R"("dailyCompletes":[9])", category, "V"},
        {"done, and enough for today", "", R"("lastFinishTime":1699999999600)", R"("dailyCompletes":[1])", category, "Vw"},
        {"others are played", "", "", R"("currentAccepts":[9])", category, "V+"},
        {"another week's", "", "", "", weekly, ""},
        {"told once, and once is all", R"("maxCompleteCount":1)", R"("completedCnt":1)", "", category, "V"},
        {"needs a level", R"("conds":[{"condType":0,"level":99}])", "", "", category, "V"},
    };
    for (const auto& c : cases) {
        // The case's members come after those of the base pack and replace them, so a case names
        // just what differs from a fresh pack.
        const std::string rows = "{\"questPacks\":[" + With(pack, c.pack) + "],\"questMatrices\":[" + c.matrix + "]}";
        const GameData data{{"SpecialQuestBalanceData", rows}};
        team->specialQuestPacks = {FromJson<SpecialQuestPackSchema>(With(R"({"type":1})", c.record))};
        team->specialQuestMatrices = {FromJson<SpecialQuestMatrixSchema>(With(R"({"matrixId":1})", c.matrixRecord))};
        // Made anew for each case, after the data and both records are in place, so that no answer
        // comes from the case before.
        SpecialQuestManager::CreateManager(team);
        const auto status = SpecialQuestManager::Instance()->GetQuestPackStatusInfo(1, Today);
        // The letters are put together in the order A, C, X, V, +, w, and the expected text must
        // keep to it.
        const std::string found = std::string(status.isAccepted ? "A" : "") + (status.isCooldown ? "C" : "") +
                                  (status.isExpired ? "X" : "") + (status.isVisible ? "V" : "") + (status.isAcceptable(true) ? "+" : "") +
                                  (UISpecialQuestPackInfo::GetSingleStatus(1, Today) == Single::IsInCooldown ? "w" : "");
        EXPECT_EQ(found, c.status) << c.what;
    }
}

TEST_F(SpecialQuestTest, OnlyTheNextChapterOfAStoryCallsForTheInn) {
    // Begins in the middle of an object and closes it: the rows below supply the opening brace and
    // the pack's type. Without a limit on completions a told chapter stays acceptable, which sets
    // being acceptable apart from being new.
    const std::string chapter = R"("questPackCategory":3,"questPackTrait":1,"maxCompleteCount":-1,
        "plan":{"startDate":0,"endDate":9000000000000000,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}})";
    const std::string rows = R"({"questPacks":[{"questPackType":1,)" + chapter + R"(,{"questPackType":2,)" + chapter +
                             R"(],"stories":[{"race":1,"packs":[{"packType":1},{"packType":2}]}]})";
    const GameData data{{"SpecialQuestBalanceData", rows}};
    for (int32_t told = 0; told <= 2; ++told) {
        team->specialQuestPacks = {FromJson<SpecialQuestPackSchema>(told > 0 ? R"({"type":1,"completedCnt":1})" : R"({"type":1})"),
                                   FromJson<SpecialQuestPackSchema>(told > 1 ? R"({"type":2,"completedCnt":1})" : R"({"type":2})")};
        SpecialQuestManager::CreateManager(team);
        for (int32_t type = 1; type <= 2; ++type) {
            EXPECT_TRUE(SpecialQuestManager::Instance()->GetQuestPackStatusInfo(type, Today).isAcceptable(true)) << told << type;
            // With told = 1 the first chapter is done and chapter 2 is the new one. With told = 2
            // the formula gives 3, so neither chapter may be new.
            EXPECT_EQ(SpecialQuestManager::Instance()->IsNewOnOffer(type, Today), type == told + 1) << told << type;
        }
    }
}

TEST(SpecialQuestData, TheSameSeedDrawsTheSameQuestsAndRewards) {
    // The exact number matters, as the draws below start from it. A change in the arithmetic, such
    // as in how it is cut down to 32 bits, would give other quests for the same times and
    // category.
    EXPECT_EQ(SpecialQuestPackData::GetBattleCategoryRandomSeed(1500000000000, 1600000000000, 2001), -1194965295);
    const auto pack = FromJson<SpecialQuestPackData>(R"({"questGroups":[{"pickNum":2,"candidates":[
        {"questName":"a","chance":10},{"questName":"b","chance":20},{"questName":"c","chance":30},{"questName":"d","chance":40}]}],
        "questRewardCandidates":[{"chance":5},{"chance":0},{"chance":5}]})");
    MersenneTwister random(-1194965295);
    // Quests and rewards are drawn from one generator, so a change in the number or order of the
    // draws can alter the results below. The lists are compared in order: "d" has to come before
    // "b". Reward 1 has a chance of 0 and isn't expected.
    const SpecialQuestPackData::Picks picks = pack->PickQuestGroupNamesAndRewardIdxs(random);
    EXPECT_EQ(picks.questGroupNames, (List<String>{"d", "b"}));
    EXPECT_EQ(picks.rewardIdxs, (List<int32_t>{0, 2}));
    EXPECT_EQ(picks.completeRewardIdx, -1);
}

TEST(SpecialQuestData, TheFirstDaysInARowAreShown) {
    using enum PlanWeekDay;
    // Day 0 is Sunday and 6 is Saturday. A run may pass the week's end: 5, 6, 0, 1 is Friday to
    // Monday. A full week has no gap to start after and is told from Monday, and of 1, 2, 5 the
    // lone Friday is left out.
    struct {
        List<int32_t> days;
        PlanWeekDay first, last;
    } cases[] = {{{1, 2, 3, 4, 5}, Mon, Fri},       {{5, 6, 0, 1}, Fri, Mon}, {{0, 1, 2}, Sun, Tue}, {{6}, Sat, Sat},
                 {{0, 1, 2, 3, 4, 5, 6}, Mon, Sun}, {{1, 2, 5}, Mon, Tue}};
    for (const auto& c : cases) {
        SpecialQuestPackData pack;
        pack.plan = PlanSchemaUtil::CreateWeeklyPlan("");
        for (const int32_t day : c.days) PlanSchemaUtil::AddWeeklyTimeRange(*pack.plan, PlanWeekDay(day), 0, 24);
        const auto days = pack.GetContinuousPlanWeekDays();
        EXPECT_EQ(days.first, c.first) << c.days.size();
        EXPECT_EQ(days.last, c.last) << c.days.size();
    }
}

TEST(SpecialQuestData, RowsTakeTurns) {
    const auto matrix = FromJson<SpecialQuestMatrixData>(
        R"({"matrixType":0,"matrixEpoch":86400000,"matrixRows":[{"questPackTypes":[1]},{"questPackTypes":[2,1]},{"questPackTypes":[]}]})");
    // Four whole days lie between the epoch (day 1) and day 5. The index counts them all, and the
    // row is 4 modulo 3 rows, which is 1.
    EXPECT_EQ(matrix->GetActiveRow(86400000 * 5), 1);
    EXPECT_EQ(matrix->GetActiveIndex(86400000 * 5), 4);
    // Pack 1 stands in rows 0 and 1, and the later one is expected. There it comes second, after
    // pack 2, hence column 1.
    EXPECT_EQ(matrix->GetBelongingRow(1), 1);
    EXPECT_EQ(matrix->GetBelongingColumn(1), 1);
    EXPECT_EQ(matrix->GetBelongingRow(9), -1);
}

}  // namespace game
