#include <gtest/gtest.h>

#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// The first degree of each everyday mission, by heroes who lead themselves.
TEST(Modes, EachIsWonByTheStrongAndMostAreLostByTheWeak) {
    const BattleContent content;
    constexpr float Patience = 400;
    constexpr struct {
        const char* what;
        int32_t stage;
        const char* ground;
        int32_t level;
        BattleResult result;
        bool isDressed = false;  // in gear a fifth better than the stage advises: nobody calls out to them
    } cases[] = {
        {"the lamp cart", 300010, "Fields", 1, BattleResult::GameOver},
        {"the lamp cart", 300010, "Fields", 40, BattleResult::GameClear},
        {"the watch lamp", 300030, "Gate", 1, BattleResult::GameOver},
        {"the watch lamp", 300030, "Gate", 40, BattleResult::GameClear},
        {"night of blades", 300050, "Stage", 1, BattleResult::GameOver},
        {"night of blades", 300050, "Stage", 30, BattleResult::GameClear},
        {"take the yard", 300023, "Yard", 10, BattleResult::GameClear},
        {"one on stage", 300040, "Stage", 30, BattleResult::GameClear, true},
        {"Lord Foolscap", 101120, "Yard", 20, BattleResult::GameClear},
        {"those who come by ferry", 105020, "Harbour", 60, BattleResult::GameClear, true},
        {"those behind a door", 106020, "Gate", 60, BattleResult::GameClear, true},
    };
    for (const auto& c : cases) {
        BattleRunner battle(c.stage, 3, c.ground, c.level);
        if (c.isDressed) battle.EquipAsAdvised(1.2f);
        while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();
        EXPECT_EQ(battle.Result(), c.result) << c.what << " at level " << c.level << ", after " << battle.Seconds() << " s";
    }
}

}  // namespace
}  // namespace game
