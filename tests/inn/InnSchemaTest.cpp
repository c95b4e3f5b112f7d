/*
 * Checks how a relation counts acts by kind, resets the counts with the day, makes a kind wait
 * after its last act, and remembers when that act was.
 */
#include "data/InnRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(InnRelation, ActsAreCountedByKindAndDay) {
    constexpr int64_t Day = 86400000, Midnight = 1704067200000;
    constexpr int32_t Talk = 11, Present = 20;
    // Talk is limited to two a day with a minute between; a maxCnt of -1 sets no limit for
    // presents. The plan begins a new count every 86400000 ms.
    const GameData data{{"InnBalanceData", R"({"interactionCntResetPlan":{"startDate":0,"endDate":9999999999999,"repeatType":1,
            "timeRanges":[{"start":0,"end":86400000}]},
        "relationDatas":[{"race":3,"interactionDatas":[{"type":11,"maxCnt":2,"delay":60000},{"type":20,"maxCnt":-1}]}]})"}};
    InnRelationSchema relation;
    relation.race = 3;
    EXPECT_FALSE(relation.IsInteractionInWaitTime(Talk, Midnight));
    relation.CountInteraction(Talk, Midnight + 999);
    relation.CountInteraction(Present, Midnight + 5000);
    relation.CountInteraction(Talk, Midnight + 70000);
    // Three acts of two kinds take up four entries.
    EXPECT_EQ(relation.inters.size(), 4u);
    EXPECT_EQ(relation.CalcInteractionCnt(Talk, Midnight + 70000), 2);
    EXPECT_TRUE(relation.IsInteractionCntMax(Talk, Midnight + 70000));
    EXPECT_FALSE(relation.IsInteractionCntMax(Present, Midnight + 70000));
    // The last talk was at 70000 and the delay is 60000, so the wait ends exactly at 130000.
    EXPECT_TRUE(relation.IsInteractionInWaitTime(Talk, Midnight + 129999));
    EXPECT_FALSE(relation.IsInteractionInWaitTime(Talk, Midnight + 130000));

    EXPECT_EQ(relation.CalcInteractionCnt(Talk, Midnight + Day), 0);
    relation.CountInteraction(Talk, Midnight + Day);
    EXPECT_EQ(relation.CalcInteractionCnt(Talk, Midnight + Day), 1);
    // A new day clears the count, not the time of the last act.
    EXPECT_EQ(relation.GetLastInteractionTime(Present), Midnight + 5000);

    constexpr int64_t In2040 = 2208988800000;  // seconds beyond 31 bits
    relation.CountInteraction(Talk, In2040);
    EXPECT_EQ(relation.GetLastInteractionTime(Talk), In2040);
}

}  // namespace game
