/*
 * Plays whole stages by steps and measures what a player would notice: how long the leader is
 * without a foe, whether those who come by ferry can be reached, and how many of the fallen are
 * his. In the first and the last test Lead takes the player's place and is called before each step
 * with the living leader. The measurements are taken from the state around each step or from the
 * events of the actors. Several grounds, stages or seeds are played in each test, so a single
 * lucky battle does not decide.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// Goes for whoever is nearest or still to come, and strikes.
void Lead(IActor& hero) {
    constexpr float Sight = 30, Step = 2;
    IActor* foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), Sight);
    // With no foe in sight the position of the next wave is the goal. There may be none, and then
    // he stays where he is.
    const auto next = foe ? std::optional(foe->Position()) : Stage::Instance()->NextWavePosition(hero.Position());
    // A little less than the full range, so a range of 2 lets him come as near as 1.7 and a foe
    // who shifts slightly is still within it.
    const float reach = hero.ActionSystem().DefaultAttackRange() * 0.85f;
    if (!foe || MathHelper::ActorDistanceWithRadius(hero.Position(), *foe) > reach) {
        // Goes 2 at a time and on the level, with the height taken out of the direction. As this
        // is asked before each step, he follows a foe who moves.
        if (next) hero.ControlSystem().CommandMoveTo(hero.Position() + Normalized((*next - hero.Position()) * Vec3{1, 0, 1}) * Step);
        return;
    }
    const AnimationStateType blow = hero.ActionSystem().NextDefaultAttackState();
    // A blow that is under way is left to finish, and one that cannot be executed yet is tried
    // again at the next call.
    if (AnimationStateUtility::IsAttackState(hero.AnimationSystem().CurState()) || !hero.ActionSystem().CanExecute(blow, false)) return;
    // What is left of the walk is dropped first, so it does not go on along with the blow.
    hero.ControlSystem().DeleteAllCommand();
    hero.Exec(&ExecuteActionCmd::Create(hero, blow, {ActionTargetType::Actor, Ref<IActor>(foe), {}}));
}

/// On every ground, with a boss and without; ferries and doors take a moment.
TEST(LedBattle, WhoeverLeadsMeetsTheNextGroupWithinFourSeconds) {
    const BattleContent content;
    // Foes within Near count as met. The longest time alone is noted after the first Begins
    // seconds, but the time is added up from the start: whoever has been alone since second 3
    // enters with 5 seconds at second 8.
    constexpr float Patience = 200, Pause = 4.4f, Near = 4, Begins = 8;
    constexpr struct {
        const char* ground;
        int32_t stage;
    } cases[] = {{"Yard", 101110},    {"Wood", 102110}, {"Pond", 102110}, {"Mill", 103110},    {"Fields", 104030},
                 {"Harbour", 105030}, {"Gate", 106030}, {"Yard", 101120}, {"Harbour", 105060}, {"Gate", 106060}};
    for (const auto& c : cases) {
        BattleRunner battle(c.stage, 3, c.ground, 60, true);
        battle.EquipAsAdvised(2);
        float alone = 0, longest = 0;
        while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
            const float before = battle.Seconds();
            IActor* hero = Stage::PlayerActor();
            if (hero && !hero->IsDead()) Lead(*hero);
            // Asked before the step, since the hero may be gone after it. Without a hero nobody is
            // met, and the time alone goes on.
            const bool isMet = hero && ActorFinder::FindNearestActorInRange({.actor = *hero}, hero->Position(), Near);
            battle.Step();
            alone = isMet ? 0 : alone + battle.Seconds() - before;
            if (before > Begins) longest = std::max(longest, alone);
        }
        EXPECT_EQ(battle.Result(), BattleResult::GameClear) << c.ground;
        EXPECT_LE(longest, Pause) << c.ground << " " << c.stage;
    }
}

/// Some would otherwise stand on the water behind it.
TEST(LedBattle, WhoeverComesByFerryCanBeReachedOnceItHasLanded) {
    const BattleContent content;
    constexpr float Landed = 5;
    constexpr int32_t ByFerry = 2;
    int landed = 0;
    for (int32_t seed = 1; seed <= 3; ++seed) {
        BattleRunner battle(105020, seed, "Harbour", 40);
        battle.EquipAsAdvised();
        // When each foe was first seen, kept for one battle because the actors belong to it.
        std::map<const IActor*, float> came;
        while (battle.Result() == BattleResult::None) {
            battle.Step();
            for (const auto& foe : ActorManager::Instance().Actors()) {
                if (!foe || foe->IsDead() || foe->ActorType != ActorType::Npc || foe->SpawnGroup != ByFerry) continue;
                // try_emplace keeps the first time and ignores later ones. Someone first seen at
                // second 40 is passed over until 45 and from then on checked after each step as
                // long as he lives.
                const float since = battle.Seconds() - came.try_emplace(foe.Get(), battle.Seconds()).first->second;
                if (since < Landed) continue;
                // Counts checks rather than foes. It shows at the end that there was something to
                // check, for with no landing the test would pass without saying anything.
                ++landed;
                // The way is sought from the first start point, on the side where the heroes
                // begin.
                const Vec3 quay = Stage::Instance()->Layout()->GetFirstStartPoint()->Object().Position();
                ASSERT_TRUE(PathFinder::CanMove(quay, foe->Position())) << foe->Position().x << " " << foe->Position().z;
            }
        }
    }
    EXPECT_GT(landed, 0);
}

/// Friends leave him those who would fall by a few of their blows, those too who never bore more.
TEST(LedBattle, WhoeverLeadsFellsHalfOfThem) {
    const BattleContent content;
    constexpr float Patience = 120, Least = 0.5f;
    int felled = 0, byLeader = 0;
    for (const int32_t stage : {101040, 103120, 104040, 106010})
        for (int32_t seed = 1; seed <= 4; ++seed) {
            BattleRunner battle(stage, seed, "Yard", 20, true);
            battle.EquipAsAdvised(1.2f);
            const auto count = [&](IActor& actor) {
                if (actor.ActorType != ActorType::Npc) return;
                // Who leads is asked at the moment of death. A death without a killer counts among
                // the felled but not for the leader.
                actor.Events().Died.Add([&](IActor&, IActor* by) { ++felled, byLeader += by && by == Stage::PlayerActor(); });
            };
            // Those already there are counted first, then those who come later, so no foe is left
            // out and none is counted twice.
            for (const auto& actor : ActorManager::Instance().Actors()) count(*actor);
            ActorManager::Instance().ActorAdded.Add(count);
            while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
                if (IActor* hero = Stage::PlayerActor(); hero && !hero->IsDead()) Lead(*hero);
                battle.Step();
            }
        }
    // The share is taken over all sixteen battles together, so a single one may fall below half.
    EXPECT_GT(float(byLeader), Least * float(felled)) << byLeader << " of " << felled;
}

}  // namespace
}  // namespace game
