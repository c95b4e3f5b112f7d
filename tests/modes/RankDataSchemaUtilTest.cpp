/*
 * Checks the places that lists of scores are given and how equal scores are treated. Scores builds
 * the rows and Places reads back what was set, in the order of the rows.
 */
#include "account/modes/RankDataSchemaUtil.h"

#include "tests/data/GameData.h"

namespace game {
namespace {

RankDataSchemaUtil::Ranks Scores(std::initializer_list<int64_t> scores) {
    RankDataSchemaUtil::Ranks ranks = Empty;
    for (const int64_t score : scores) {
        ranks.push_back(std::make_shared<RankDataSchema>());
        // Named after the push, so members count from "1".
        ranks.back()->m = std::to_string(ranks.size());
        ranks.back()->s = score;
    }
    return ranks;
}
List<int32_t> Places(const RankDataSchemaUtil::Ranks& ranks) {
    List<int32_t> places = Empty;
    for (const auto& rank : ranks) places.push_back(rank->cachedRank);
    return places;
}

}  // namespace

TEST(Rankings, EqualScoresShareAPlace) {
    auto ranks = Scores({800, 900, 700, 900, 800});
    // Those with the best score share the first number, 1; the rest count from the second. Two at
    // 800 share 41, so 700 gets 43.
    RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(ranks, 1, 41);
    EXPECT_EQ(Places(ranks), (List<int32_t>{41, 1, 43, 1, 41}));
    // Member "3" is given 100 and the others are placed around it: two 800s before it at 98, two
    // 900s at 96.
    RankDataSchemaUtil::SetCachedRanksByDescending(ranks, "3", 100);
    EXPECT_EQ(Places(ranks), (List<int32_t>{98, 96, 100, 96, 98}));
    RankDataSchemaUtil::SetCachedRanksByAscending(ranks, "nobody", 100);  // who stands right behind
    EXPECT_EQ(Places(ranks), (List<int32_t>{97, 99, 96, 99, 97}));

    // By their low halves these are 5, 3, 9 and -1; by the whole number the second would lead.
    ranks = Scores({5, (7ll << 32) + 3, (1ll << 32) + 9, -1});  // the high half doesn't count
    RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(ranks, 1, 2);
    EXPECT_EQ(Places(ranks), (List<int32_t>{2, 3, 1, 4}));

    ranks = Scores({9'000'000'100, 9'000'000'100, 3'000'000'900, 1'000'000'999});  // great bosses' do
    RankDataSchemaUtil::SetCachedRanksInOrder(ranks, 4, 6);
    EXPECT_EQ(Places(ranks), (List<int32_t>{4, 4, 6, 7}));
}

TEST(Rankings, WhoeverLooksStandsFirstAmongEquals) {
    const struct {
        const char *member, *order;
    } cases[] = {{"4", "1423"}, {"2", "1234"}, {"1", "1234"}, {"nobody", "1234"}};
    for (const auto& c : cases) {
        auto ranks = Scores({900, 800, 800, 800});
        // Only the order among equals may change: "4" goes before "2" and "3", which keep their
        // order, but not past the 900. A name not in the list moves nothing.
        RankDataSchemaUtil::PutFirstAmongEquals(ranks, c.member);
        std::string order;
        for (const auto& row : ranks) order += row->m.View();
        EXPECT_EQ(order, c.order) << c.member;
    }
}

}  // namespace game
