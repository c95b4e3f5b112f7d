/*
 * Plays whole battles in which the heroes lead themselves, and checks who wins and that no hero
 * idles. The first test runs a table of stages, grounds and levels against expected results; the
 * second watches the heroes of five stages step by step. Both advance a BattleRunner until it has
 * a result or 400 seconds of battle have passed, and both make the BattleContent first and keep it
 * until the last runner is gone.
 */
#include <gtest/gtest.h>

#include <map>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"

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
        // A battle that runs out of patience still has the result None, which no row expects, so a
        // stalemate fails as well.
        EXPECT_EQ(battle.Result(), c.result) << c.what << " at level " << c.level << ", after " << battle.Seconds() << " s";
    }
}

TEST(Modes, NobodyStandsByWhileOthersFight) {
    const BattleContent content;
    constexpr float Longest = 8, Patience = 400;
    for (const int32_t id : {300010, 300023, 300031, 300050, 101120}) {
        const StageData& stage = *StageRows().FindStageData(id);
        BattleRunner battle(id, 1, FairFight::GroundFor(stage), 30);
        battle.EquipAsAdvised();
        struct Hero {
            Vec3 place;
            float since = 0;
        };
        // Where a hero was last seen busy, and when. The addresses serve as keys alone, and the
        // map is new for each stage, like the runner.
        std::map<const IActor*, Hero> heroes;
        while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
            battle.Step();
            const auto& actors = ActorManager::Instance().Actors();
            // Standing still counts against a hero just while a living, enabled blue actor can be
            // targeted; at other times his clock is set anew below.
            const bool fights = std::ranges::any_of(actors, [](const Ref<IActor>& actor) {
                return actor && !actor->IsDead() && actor->Enabled() && actor->TeamFlag == TeamFlagType::Blue && !actor->CantBeTarget;
            });
            for (const Ref<IActor>& actor : actors) {
                if (!actor || actor->IsDead() || actor->TeamFlag != TeamFlagType::Red || actor->ActorType != ActorType::Hero) continue;
                Hero& hero = heroes.try_emplace(actor.Get(), actor->Position()).first->second;
                // The stored place stays as it is while he stands, so small shifts add up: 0.3 and
                // another 0.3 the same way make 0.6 and restart the clock. A hero idle since
                // second 10 fails at second 18, as 8 is not less than 8.
                if (fights && AnimationStateUtility::IsStayState(actor->AnimationSystem().CurState()) &&
                    MathHelper::Distance2D(actor->Position(), hero.place) < 0.5f) {
                    EXPECT_LT(battle.Seconds() - hero.since, Longest) << "hero " << actor->Parameter().RaceType() << ", stage " << id;
                    // Ends the test at the first failure; otherwise the same idle hero would be
                    // reported again at every further step.
                    if (HasFailure()) return;
                    continue;
                }
                hero = {actor->Position(), battle.Seconds()};
            }
        }
    }
}

}  // namespace
}  // namespace game
