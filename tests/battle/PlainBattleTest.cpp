#include "tests/battle/PlainBattle.h"

#include <gtest/gtest.h>

#include "battle/actor/ActorManager.h"
#include "battle/actor/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"

namespace game {
namespace {

constexpr uint64_t Unknown = 0;

/// The same on every machine, with and without optimisation. Whoever changes how fighters think, move or strike changes these too: the
/// test tells the new ones.
TEST(LeagueBattle, KnownSeedsPlayKnownBattles) {
    const PlainContent content;
    struct {
        int32_t seed;
        uint64_t hash;
    } cases[] = {{1, Unknown}, {2, Unknown}, {987654321, Unknown}};
    for (const auto& c : cases) {
        LeagueBattle battle(c.seed);
        while (battle.Result() == BattleResult::None && battle.Steps() < 10000) battle.Step();
        EXPECT_NE(battle.Result(), BattleResult::None) << c.seed;
        EXPECT_EQ(battle.Hash(), c.hash) << "seed " << c.seed << " after " << battle.Steps() << " steps";
    }
}

}  // namespace
}  // namespace game
