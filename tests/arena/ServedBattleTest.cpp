#include "tests/arena/ServedBattle.h"

#include <gtest/gtest.h>

namespace game {

/// The server works out nobody's blows, but it must know what has come of them: whoever joins later believes it.
TEST(ServedBattle, TheServerKnowsEverybodysHealth) {
    const BattleContent content;
    float dealt = 0;
    for (const int32_t stage : {101120, 105060, 103031, 70100020, 20201012, 310021}) {
        ServedBattle battle(stage, 5);
        for (battle.Step(); !battle.IsOver(); battle.Step())  // what lands after the last one fell hurts nobody any more
            for (const auto& actor : ActorManager::Instance().Actors())
                if (const auto* known = battle.world.FindActor(actor->NetId))
                    ASSERT_NEAR(known->Hp(), actor->CurHp(), 1) << stage << " " << battle.runner.Seconds() << " race " << known->RaceType();
        for (const auto& actor : battle.world.Actors()) dealt += actor->tally.damageDealt;
    }
    EXPECT_GT(dealt, 100'000);
}

}  // namespace game
