/*
 * Checks the bookkeeping of free draws, the rules for wished items, the names of ids and the
 * listing of the greatest rewards, mostly against small tables given as JSON. Free draws are kept
 * in a flat list, four numbers to a draw: id, count, and the upper and lower half of the last
 * time. UpdateLastFreePick hands back the new list, which the caller must keep before asking
 * IsFreePickableNow again.
 */
#include "account/economy/GotchaDataUtil.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "data/Global.h"
#include "data/GotchaIDUtil.h"
#include "data/GotchaRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Free = GotchaLastPickTimeUpdater;
constexpr int64_t Hour = PlanSchemaUtil::OneHour, Day = PlanSchemaUtil::OneDay, Noon = 20000 * Day + 12 * Hour;

/// Draw 1: twice a day, an hour apart. Draw 2: every hour, as often as one likes. Draw 3: never.
class FreePicks : public testing::Test {
protected:
    // Times are in milliseconds: 3600000 is an hour, 86400000 a day. 2147483647 is the largest
    // int32_t and means no limit; draw 3 names no number and so has no free pick.
    const GameData data{{"GotchaBalanceData", R"({"gotchas":[
        {"gotchaId":1,"freePickNum":2,"freePickInterval":3600000,"freePickCntResetPlan":{"repeatType":1,"startDate":-1,"timeRanges":[{"start":0,"end":86400000}]}},
        {"gotchaId":2,"freePickNum":2147483647,"freePickInterval":3600000}, {"gotchaId":3},
        {"gotchaId":4,"itemPickNum":1,"itemPickableRarities":[3,4,5]}]})"}};
};

TEST_F(FreePicks, AreCountedUntilThePeriodEnds) {
    List<int32_t> list = Empty;
    const struct {
        int64_t time;
        bool free;
    } steps[] = {{Noon, true}, {Noon + Hour - 1, false}, {Noon + Hour, true}, {Noon + 3 * Hour, false}, {Noon + Day, true}};
    // Noon is the first of two picks, an hour later the second; at three hours the interval has
    // passed, but both are used up. A day later the count starts again, so it ends at 1.
    for (const auto& step : steps) {
        EXPECT_EQ(Free::IsFreePickableNow(list, 1, step.time), step.free) << (step.time - Noon) / Hour;
        if (step.free) list = Free::UpdateLastFreePick(list, 1, 1, step.time);
    }
    EXPECT_EQ(list, (List<int32_t>{1, 1, Global::GetHighInt(Noon + Day), Global::GetLowInt(Noon + Day)}));

    list = Free::UpdateLastFreePick(list, 2, 1, Noon + Day);
    EXPECT_EQ(list[5], 0) << "without a limit nothing is counted";
    EXPECT_FALSE(Free::IsFreePickableNow(list, 2, Noon + Day + Hour - 1));
    EXPECT_TRUE(Free::IsFreePickableNow(list, 2, Noon + Day + Hour));
    // Draw 1's period is over and its four numbers go; draw 2 names no reset plan and moves to the
    // front.
    EXPECT_TRUE(Free::UpdateResetFreeGotchasByTime(list, Noon + 2 * Day));
    EXPECT_EQ(list.size(), 4u);
    EXPECT_EQ(list[0], 2);
}

TEST_F(FreePicks, ADrawThatIsGoneCostsTheOthersNothing) {
    // Two records of four numbers; no row has the id 99. Adding draw 2 makes 8 + 4 = 12, while an
    // update for 99 itself gives a null list.
    List<int32_t> list{99, 1, 0, 5, 1, 1, 0, 5};
    const List<int32_t> before = list;
    EXPECT_FALSE(Free::UpdateResetFreeGotchasByTime(list, Noon));
    EXPECT_EQ(list, before);
    EXPECT_EQ(Free::UpdateLastFreePick(list, 2, 1, Noon).size(), 12u);
    EXPECT_TRUE(Free::UpdateLastFreePick(list, 99, 1, Noon).IsNull());
    EXPECT_FALSE(Free::IsFreePickableNow(list, 99, Noon));
    EXPECT_FALSE(Free::IsFreePickableNow(list, 3, Noon));
}

TEST_F(FreePicks, WishesAreLimitedByRarityAndNamedOnce) {
    using Units = List<Ptr<GotchaItemPickUnitSchema>>;
    const auto unit = [](int32_t rarity, int32_t type) {
        return std::make_shared<GotchaItemPickUnitSchema>(GotchaItemPickUnitSchema{rarity, type, 0});
    };
    // Units of type 0 are empty and passed over. Draw 4 allows one item for each of its three
    // rarities, so a second of rarity 3 fails, and so does type 10 under two rarities.
    EXPECT_TRUE(GotchaDataUtil::IsValidItemPickUnits(4, Units{unit(3, 10), unit(4, 11), unit(0, 0), unit(0, 0)}));
    EXPECT_FALSE(GotchaDataUtil::IsValidItemPickUnits(4, Units{unit(3, 10), unit(3, 11)}));
    EXPECT_FALSE(GotchaDataUtil::IsValidItemPickUnits(4, Units{unit(3, 10), unit(4, 10)}));
    EXPECT_FALSE(GotchaDataUtil::IsValidItemPickUnits(99, Empty));
    Units units{unit(3, 10)};
    GotchaDataUtil::EnsurePickUnitsCount(4, units);
    EXPECT_EQ(units.size(), 3u);
    EXPECT_EQ(units[0]->itemType, 10);
}

TEST(GotchaIds, HaveNamesAndPages) {
    EXPECT_EQ(GotchaIDUtil::ToString(20), "Etc_GotchaShopSet");
    EXPECT_EQ(GotchaIDUtil::ToString(-7), "-7");
    EXPECT_EQ(GotchaIDUtil::FromString("Etc_GotchaShopSet"), 20);
    EXPECT_ANY_THROW(GotchaIDUtil::FromString("Nothing"));
    const int32_t pages[][2] = {{0, 1}, {19, 1}, {20, 0}, {300, 0}};
    for (const auto& [id, page] : pages) EXPECT_EQ(GotchaIDUtil::GetSetId(id), page) << id;
}

TEST(GotchaRewards, BonusDrawsCountButNotForEver) {
    const GameData data{{"GotchaBalanceData", R"({"gotchas":[
        {"gotchaId":1,"table":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"min":1,"max":5}}]}]}]},
            "guaranteeTable":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"max":9}}]}]}]}},
        {"gotchaId":2,"guaranteeChances":[1],"table":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"max":7}}]}]}]},
            "guaranteeTable":{"groupPacks":[{"groups":[{"units":[{"type":101,"point":{"max":8}}]}]}]}}],
        "specialGotchaBonusGroups":[{"gotchaId":1,"bonusDatas":[{"gotchaId":2}]},{"gotchaId":2,"bonusDatas":[{"gotchaId":1}]}]})"}};
    // The 9 is missing because draw 1 has a guarantee table but no guaranteeChances. Its bonus
    // leads to draw 2, giving 7 and 8; the link from there back to draw 1 must not be followed
    // round again.
    std::vector<int32_t> points;
    for (const auto& most : GotchaDataUtil::GetMaxGameResources(*RowOf::Gotcha(1))) points.push_back(most->point);
    EXPECT_EQ(points, (std::vector<int32_t>{5, 7, 8}));
}

}  // namespace
}  // namespace game
