/*
 * Tests which achievements the book lists and in what order. The fixture loads a table, sets the
 * server's clock and writes progress into the shared team; Shown and ShownOf then send the set
 * through the filter and the sorter and return the aids as one string, such as "1 12 21 ". The
 * expected strings end in a space because each aid is followed by one. A test about the guild's
 * set has to provide the guild itself and take it away again.
 */
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "screens/progress/UIAchievementInfo.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = AchievementContSchemaUtil;

constexpr int64_t Hour = 3600000, Day = 24 * Hour, Midnight = 100 * Day;

// Makes a login achievement that counts only between two hours of each day. The hours become
// milliseconds of the day, so 12 turns into 43200000. place is the step's position within group 1.
std::string Login(int aid, int place, int from, int to) {
    const auto ms = [](int hour) { return std::to_string(hour * Hour); };
    return R"({"type":34,"aid":)" + std::to_string(aid) +
           R"(,"limits":[{"type":2,"timeRangePlan":{"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":)" +
           ms(from) + R"(,"end":)" + ms(to) + R"(}]}}],"cond":{"count":1},"groupIdx":1,"inGroupIdx":)" + std::to_string(place) + "}";
}
// Steps are tied together twice: achievementGroups lists the aids, and each row repeats its group
// and its position there. Aid 2 is at position 1 of group 0, for instance, so a new step has to be
// entered in both places.
std::string Table() {
    return R"({"achievementSetDatas":[{"type":3,"achievementGroups":[[1,2,3],[21,22]],"achievementDatas":[
        {"type":50,"aid":1,"cond":{"count":5},"groupIdx":0,"inGroupIdx":0},
        {"type":50,"aid":2,"cond":{"count":5},"groupIdx":0,"inGroupIdx":1},
        {"type":50,"aid":3,"cond":{"count":5},"groupIdx":0,"inGroupIdx":2},
        {"type":51,"aid":11,"cond":{"count":5},"hideType":"BeforeAndAfterComplete"},
        {"type":51,"aid":12,"cond":{"count":5},"hideType":"AfterComplete"},)" +
           Login(21, 0, 12, 14) + "," + Login(22, 1, 18, 21) + R"(]},
        {"type":20,"target":1,"achievementGroups":[[201,202]],"achievementDatas":[
        {"type":80,"aid":201,"cond":{"level":2},"hideType":"AfterComplete","groupIdx":0,"inGroupIdx":0},
        {"type":80,"aid":202,"cond":{"level":3},"hideType":"AfterComplete","groupIdx":0,"inGroupIdx":1}]}]})";
}

class ThingsDoneTest : public testing::Test {
protected:
    /// What the book shows while the player is so far with each.
    static std::string Shown(std::initializer_list<std::pair<int32_t, int32_t>> progress, bool done = false) {
        TeamSchema& team = Team();
        team.achievementConts = Empty;
        const AchievementBalanceData& rules = AchievementRows();
        for (const auto& [aid, count] : progress) {
            const auto type = AchievementType(rules.FindAchievementDataById(aid)->type);
            // Progress is kept in one container per achievement type, so aids 1 and 2 share a list
            // while 11 goes into another. Each achievement adds a key and its count.
            List<int32_t>& achieves = AchievementProgressUpdater::GetOrAddCont(team, type)->achieves;
            achieves.insert(achieves.end(), {Util::MakeHighInt(3, aid), count});
        }

        return ShownOf(*rules.achievementSetDatas[0], done);
    }
    static std::string ShownOf(const AchievementSetData& set, bool done) {
        AchievementSources all = Empty;
        for (const auto& data : set.achievementDatas) all.push_back(UIAchievementInfoSource::OfTeam(*data));
        AchievementSources shown = done ? UIAchievementListFilter::AfterCompleteFilter(all) : UIAchievementListFilter::DefaultFilter(all);
        UIAchievementListSorter::AchievementDefaultSorter(shown);
        std::string ids;
        for (const auto& source : shown) ids += std::to_string(Util::GetAid(source->achievement)) + " ";
        return ids;
    }
    static void SetHour(double hour) { TimeUtil::SyncTick(Midnight + int64_t(hour * Hour)); }

    // The table is declared further down but is loaded before this body runs. With the offset at 0
    // the hours set here are those of the table's plans, and one o'clock lies before both logins.
    ThingsDoneTest() {
        TimeUtil::SetServerTimeZoneOffset(0);
        SetHour(1);
    }
    // The clock's offset and the team outlive the test, so both are put back, or the next test
    // would start with this one's progress.
    ~ThingsDoneTest() override {
        TimeUtil::ClearServerTimeZoneOffset();
        Team().achievementConts = Empty;
    }

    const GameData data{{"AchievementBalanceData", Table()}};
};

TEST_F(ThingsDoneTest, AHouseGoesOnToItsNextStep) {
    const AchievementSetData& house = *AchievementRows().achievementSetDatas[1];
    const auto guild = Team().guild = std::make_shared<GuildSchema>();
    EXPECT_EQ(ShownOf(house, false), "201 ");
    // This set has target 1, and its progress is read from the guild, not from the team's
    // containers. -1 marks step 201 as taken, which moves it to the finished list and lets 202
    // take its place.
    guild->achievements = {Util::MakeHighInt(20, 201), -1};
    EXPECT_EQ(ShownOf(house, false), "202 ");
    EXPECT_EQ(ShownOf(house, true), "201 ");
    Team().guild = nullptr;
}

TEST_F(ThingsDoneTest, OneStepOfEachGroupIsShownAndWhatWaitsComesFirst) {
    constexpr int32_t Taken = Util::Completed, Waits = 5;
    // Aid 11 is hidden until it is complete, so it is missing here, and it is still missing below
    // with 2 of 5.
    EXPECT_EQ(Shown({}), "1 12 21 ");
    EXPECT_EQ(Shown({{1, Taken}, {2, 3}, {11, 2}, {12, Waits}}), "12 2 21 ");
    // A reward that waits brings 11 out and puts it first. Aid 12 is taken and hides. Step 3 has
    // no hideType and no successor, so it stays, but behind everything that is still open.
    EXPECT_EQ(Shown({{1, Taken}, {2, Taken}, {3, Taken}, {11, Waits}, {12, Taken}}), "11 21 3 ") << "the last step stays";
    // The finished list takes only what hides after completion alone: 1 has no hideType, and 11
    // hides afterwards too.
    EXPECT_EQ(Shown({{1, Taken}, {11, Taken}, {12, Taken}}, true), "12 ");
}

TEST_F(ThingsDoneTest, OfTheDaysHoursTheNextIsShown) {
    // Aid 21 runs from 12 to 14 and aid 22 from 18 to 21. Before and during the noon hours 21 is
    // shown; once it is taken or its time is over, 22 follows. At 22 o'clock both are past and the
    // group shows nothing.
    const struct {
        double hour;
        bool tookNoon;
        const char* shown;
    } cases[] = {{11, false, "1 12 21 "}, {13, false, "1 12 21 "}, {13, true, "1 12 22 "}, {15, false, "1 12 22 "}, {22, false, "1 12 "}};
    for (const auto& c : cases) {
        SetHour(c.hour);
        EXPECT_EQ(c.tookNoon ? Shown({{21, Util::Completed}}) : Shown({}), c.shown) << c.hour;
    }
}

}  // namespace
}  // namespace game
