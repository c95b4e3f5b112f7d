#include "tests/battle/PlainBattle.h"

#include <gtest/gtest.h>

namespace game {
namespace {

/// The same on every machine, with and without optimisation. Whoever changes how fighters think, move or strike changes these too: the
/// test tells the new ones.
TEST(LeagueBattle, KnownSeedsPlayKnownBattles) {
    const PlainContent content(10, 70);
    struct {
        int32_t seed;
        uint64_t hash;
    } cases[] = {{1, 11140045864182734686u}, {2, 1637744358544574631u}, {987654321, 10209249879993875835u}};
    for (const auto& c : cases) {
        LeagueBattle battle(c.seed);
        while (battle.Result() == BattleResult::None && battle.Steps() < 10000) battle.Step();
        EXPECT_NE(battle.Result(), BattleResult::None) << c.seed;
        EXPECT_EQ(battle.Hash(), c.hash) << "seed " << c.seed << " after " << battle.Steps() << " steps";
    }
}

}  // namespace
}  // namespace game
