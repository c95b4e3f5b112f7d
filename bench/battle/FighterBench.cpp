/*
 * Measures what fighters cost: a step with skills that act by themselves, one use of a rich skill,
 * the arrival of monsters, and a change of abilities. Each benchmark sets up a PlainField, adds
 * fighters on the grid of PlaceOf and calls Begin before it measures. Two of them also read the
 * shared counter of allocations just before the loop and divide its growth by the iterations. They
 * warm up first, so that what is allocated only in the beginning stays out of the figure.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/actor/Character.h"
#include "battle/rules/skill/GlobalBuffs.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "bench/Allocations.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/PlainBattle.h"

using namespace game;

namespace {

constexpr int Row = 10;
constexpr int32_t Hero = 1, Monster = 10001;

// A square of ten by ten, 3 apart and centred on the origin. Number 27 is column 7 of row 2: x =
// 21 - 13.5 = 7.5, z = 6 - 13.5 = -7.5.
Vec3 PlaceOf(int i) { return {float(i % Row) * 3 - 13.5f, 0, float(i / Row) * 3 - 13.5f}; }
// Sets the fighter up again from his own schema with the skills added, and only then resets the
// skill system, which would otherwise still stand as it did before the setup.
void Learn(Character& actor, const List<int64_t>& skills) {
    ActorParameterBase::SetupParam setup;
    setup.extraSkills = skills;
    actor.ChangeParameter().Setup(actor.Parameter().Schema(), setup);
    actor.SkillSystem().ResetSkills();
}

/// One step of 100 heroes who stand there. The argument: how many skills that act by themselves each of them has.
void StepSelfActing(benchmark::State& state) {
    const BattleContent content;
    PlainField field(1);
    List<int64_t> skills = Empty;
    // Takes the first matching rows in the order of the table. With the argument 0 none passes; if
    // fewer match than are asked for, the fighters simply have fewer.
    for (const auto& [type, row] : SkillRows().skillDataMap)
        if (int64_t(skills.size()) < state.range(0) && row->HasTag(int32_t(SkillTagType::Auto)) && !row->autoUseConstraints.empty())
            skills.push_back(Global::MakeLong(type, 1));
    // All hundred are on one side and share the same skills.
    for (int i = 0; i < Row * Row; ++i) Learn(field.Add(Monster, TeamFlagType::Red, PlaceOf(i), false), skills);
    field.Begin();
    // Unmeasured, and before the counter is read.
    for (int i = 0; i < 100; ++i) field.Step();
    const uint64_t before = allocations;
    for (auto _ : state) field.Step();
    state.counters["allocations a step"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(StepSelfActing)->ArgName("skills")->Arg(0)->Arg(4)->Unit(benchmark::kMicrosecond);

/// The skill with the most operations at once, on so many.
void UseRichSkill(benchmark::State& state) {
    const BattleContent content;
    PlainField field(1);
    int32_t richest = 0, group = 0;
    size_t most = 0;
    for (const auto& [type, row] : SkillRows().skillDataMap)
        for (size_t i = 0; i < row->opGroups.size(); ++i) {
            const SkillOpDataGroup& ops = *row->opGroups[i];
            // The weight of a group is the number of its operations of these four kinds.
            const size_t count = ops.damageOp.size() + ops.addBuffOp.size() + ops.addConditionOp.size() + ops.addStackOp.size();
            // Groups without damage are passed over, and on a tie the first one found stays.
            if (ops.damageOp.empty() || count <= most) continue;
            most = count;
            richest = type;
            group = int32_t(i);
        }
    Character& caster = field.Add(Hero, TeamFlagType::Red, {0, 0, -15}, false);
    Learn(caster, {Global::MakeLong(richest, 1)});
    std::vector<IActor*> targets;
    for (int i = 0; i < int(state.range(0)); ++i) {
        Character& target = field.Add(Monster, TeamFlagType::Blue, PlaceOf(i), false);
        // Enough health to outlast the many uses of the skill; the maximum is raised before
        // current health is filled up to it.
        target.FixedMaxHp = 1e9f;
        target.SetCurHp(1e9f);
        targets.push_back(&target);
    }
    field.Begin();
    // Found because Learn has just given it to the caster.
    Skill& skill = *caster.SkillSystem().FindSkill(richest);
    HitContext context;
    context.maxDist = 5;
    // The measured uses therefore meet targets who have already been struck a hundred times, not
    // fresh ones.
    for (int i = 0; i < 100; ++i) skill.ExecuteAll(targets, group, context);
    const uint64_t before = allocations;
    for (auto _ : state) skill.ExecuteAll(targets, group, context);
    state.counters["operations"] = double(most);
    state.counters["allocations a use"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(UseRichSkill)->ArgName("targets")->Arg(1)->Arg(30)->Unit(benchmark::kMicrosecond);

/// So many come in one frame.
void SpawnMonsters(benchmark::State& state) {
    const BattleContent content;
    for (auto _ : state) {
        // Only the arrivals are timed. The field is built and, at the end of the inner block, torn
        // down while the clock stands still, so the second pause must come before that brace.
        state.PauseTiming();
        {
            PlainField field(1);
            field.Add(Hero, TeamFlagType::Red, {0, 0, -15}, false);
            field.Begin();
            state.ResumeTiming();
            for (int i = 0; i < int(state.range(0)); ++i) field.Add(Monster, TeamFlagType::Blue, PlaceOf(i));
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(SpawnMonsters)->ArgName("monsters")->Arg(1)->Arg(60)->Unit(benchmark::kMicrosecond);

/// A buff for a whole side of 100 comes, and goes with him who gave it; beside it, one of them reckons his abilities anew.
void BuffASide(benchmark::State& state) {
    const BattleContent content;
    PlainField field(1);
    std::vector<Character*> actors;
    for (int i = 0; i < Row * Row; ++i) actors.push_back(&field.Add(Monster, TeamFlagType::Blue, PlaceOf(i), false));
    field.Begin();
    const int32_t stronger = ExtraBuffOpUtil::MakeOpVal(int32_t(ActorAbilityType::PhyAtkRate), 10);
    // Each iteration takes another giver and nothing checks the end, so the number of iterations
    // must not exceed that of the actors.
    size_t next = 0;
    for (auto _ : state) {
        Character& giver = *actors[next++];
        // With 1, the buff, the giver's death and the stage's next step are timed together. As
        // each giver dies, the side shrinks during the run. With 0, one fighter's parameters are
        // reset and nobody dies.
        if (state.range(0)) {
            GlobalBuffs::AddGlobalBuff(giver, GlobalBuffTargetType::MyTeam, stronger);
            giver.Dead(nullptr);
            Stage::Instance()->Step(0.02f);
        } else {
            giver.ChangeParameter().Reset(true);
        }
    }
}
// Exactly as many iterations as there are actors.
BENCHMARK(BuffASide)->ArgName("side")->Arg(0)->Arg(1)->Iterations(Row* Row)->Unit(benchmark::kMicrosecond);

}  // namespace
