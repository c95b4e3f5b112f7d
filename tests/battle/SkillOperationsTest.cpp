/*
 * Runs the operations of every skill in the table on a small field and demands that each changes
 * something that can be measured. For an active skill, Learn() gives it to the caster, Dead()
 * walks one list of operations, and Changes() tries each alone: Prepare() sets the scene, State()
 * is taken before and after, and the two are compared. A passive skill is judged by State() with
 * and without it, and a summoning by its event. A second test checks which of two damage limits
 * holds. The three actors are shared by all steps, so the order of setup and snapshot matters.
 */
#include "battle/rules/skill/SkillOperations.h"

#include <gtest/gtest.h>

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/Condition.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/SummonCmd.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/PlainBattle.h"

namespace game {
namespace {

/// A hero beside a practice post, a friend who is well and one who is hurt, on an empty field.
class SkillOperationsTest : public testing::Test {
protected:
    static constexpr int32_t Hero = 1, Post = 10001;

    SkillOperationsTest() {
        // The actors are members, so they already stand on the field when this body runs. The
        // ceiling is raised before the life that is to fill it.
        for (Character* actor : {&caster, &enemy, &hurt}) {
            actor->FixedMaxHp = 100000;
            actor->SetCurHp(100000);
        }
        field.Begin();
    }

    // The setup is built afresh and holds this one skill, so the skill of an earlier call is not
    // carried over. ResetSkills() takes no arguments, so the parameters have to be in place before
    // it.
    Skill* Learn(int32_t type, int32_t level) {
        ActorParameterBase::SetupParam setup;
        setup.extraSkills = {Global::MakeLong(type, level)};
        caster.ChangeParameter().Setup(caster.Parameter().Schema(), setup);
        caster.SkillSystem().ResetSkills();
        return caster.SkillSystem().FindSkill(type);
    }

    static constexpr int32_t OfMonsters = int32_t(ActorStackType::MonsterStackBegin);
    template <class Visit>
    static void ForStacks(Visit visit) {
        // Two ranges, both with their last value included. Type 0 is left out, since it means no
        // stack in the operations. A type outside these ranges would be neither cleared by
        // Prepare() nor seen by State().
        for (int32_t type = 1; type <= int32_t(ActorStackType::MarkMarking); ++type) visit(ActorStackType(type));
        for (int32_t type = OfMonsters; type <= int32_t(ActorStackType::DevildogMarking); ++type) visit(ActorStackType(type));
    }

    /// Everybody as he was, and whatever an operation asks for or takes away is there.
    template <class Op>
    void Prepare(Skill& skill, const Op& op, IActor& target) {
        for (Character* actor : {&caster, &enemy, &hurt}) {
            actor->ConditionSystem().RemoveAll();
            // Out of 100000, everybody has room both to lose life and to be healed, and the hurt
            // friend has much more of it. Buffs are not reset here directly, which is why
            // Changes() takes its first snapshot after this call rather than relying on a fixed
            // one.
            actor->SetCurHp(actor == &hurt ? 50000 : 99000);
            actor->SetCurMp(50);
            ForStacks([&](ActorStackType type) { actor->ChangeParameter().Stacks.Remove(nullptr, type, -1); });
        }
        const auto give = [&](int32_t holder, int32_t type, int32_t count) {
            if (IActor* who = type ? StackHolder(holder, skill, target) : nullptr)
                who->ChangeParameter().Stacks.Add(&caster, ActorStackType(type), 0, 100, count, -1);
        };
        // The stacks were just cleared, so LessThan is left with none. GreaterThan and NotEqualTo
        // get one more than the count, the others exactly the count: for a count of 3 that is 4
        // and 3.
        const auto compare = SkillRequireStackOpType(op.requireStackOp);
        const bool wantsMore = compare == SkillRequireStackOpType::GreaterThan || compare == SkillRequireStackOpType::NotEqualTo;
        if (compare != SkillRequireStackOpType::LessThan)
            give(op.requireStackCheckTarget, op.requireStackType, op.requireStackCount + wantsMore);
        // The operations that take something away need something to take. The checks are made at
        // compile time because the fields they read belong to that one type of operation.
        if constexpr (std::is_same_v<Op, SkillRemoveStackOpData>) give(op.stackCheckTarget, op.stackType, 3);
        if constexpr (std::is_same_v<Op, SkillRemoveConditionOpData>) {
            ActorConditionType type = ActorConditionType(op.type);
            // AllCC and AllAbnormal name groups, so one condition out of the group is put on
            // instead.
            if (type == ActorConditionType::AllCC) type = ActorConditionType::Frozen;
            if (type == ActorConditionType::AllAbnormal) type = ActorConditionType::Silence;
            (op.toSelf ? caster : target).ConditionSystem().Add(type, &enemy, 1, ConditionKeepType::OnTime, 5000, -1);
        }
        // The buff carries the operation's own uniqueBuffId, so that the removal can find it.
        if constexpr (std::is_same_v<Op, SkillRemoveBuffOpData>)
            target.ChangeParameter().AddBuffDebuff(ActorAbilityType(op.abilityType),
                                                   {.uniqueBuffId = op.uniqueBuffId, .val = 5, .invoker = &caster});
        // A cool-down can only be shortened while it runs, so the target's skills are prepared for
        // that before the snapshot.
        if constexpr (std::is_same_v<Op, SkillReduceCooldownOpData>)
            for (Skill* other : target.SkillSystem().ControllSkills()) other->InvalidateCooldown();
    }

    /// All that an operation can change.
    std::vector<float> State() const {
        std::vector<float> state;
        for (const Character* actor : {&caster, &enemy, &hurt}) {
            state.insert(state.end(), {actor->CurHp(), actor->CurMp(), actor->MaxHp()});
            for (int32_t type = 0; type < ActorParameterBase::AbilityCount; ++type)
                state.push_back(actor->Parameter().GetFinalAbility(ActorAbilityType(type)));
            ForStacks([&](ActorStackType type) { state.push_back(float(actor->Parameter().GetStackCount(type))); });
            // Each condition adds an entry, so one gained or lost also changes the length, and
            // comparing the vectors notices it. Only the type is kept: a condition that merely
            // lasts longer looks the same.
            actor->ConditionSystem().ForEach([&](const Condition& condition) { state.push_back(float(condition.Type())); });
            for (const Skill* skill : actor->SkillSystem().ActiveSkills()) state.push_back(skill->CoolDownDelay());
        }
        return state;
    }

    template <class Op>
    bool Changes(Skill& skill, const Ptr<Op>& op, List<Ptr<Op>> SkillOpDataGroup::* list) {
        // The group holds nothing but this operation, so a change cannot come from its neighbours.
        // The member pointer says which list it belongs to.
        SkillOpDataGroup alone;
        (alone.*list).push_back(op);
        // Up to nine tries, stopping at the first change: three rounds over a foe, a hurt friend
        // and the caster, since harm, healing and help for oneself need different targets.
        for (int attempt = 0; attempt < 3; ++attempt)  // a blow can be dodged
            for (IActor* target : std::initializer_list<IActor*>{&enemy, &hurt, &caster}) {
                Prepare(skill, *op, *target);
                const std::vector<float> before = State();
                std::vector<ActorCmd*> commands;
                HitContext context;
                context.maxDist = 5;
                MakeCommands({skill, &caster, *target, context, commands}, alone);
                for (ActorCmd* command : commands) caster.Exec(command);
                if constexpr (std::is_same_v<Op, SkillAddGlobalBuffOpData>)
                    Stage::Instance()->Step(0.02f);  // sides are reckoned once a step
                if (State() != before) return true;
                if constexpr (std::is_same_v<Op, SkillAddBuffOpData>) {  // some grow only with what is gathered later
                    const auto ability = ActorAbilityType(op->abilityType);
                    // The value with the buff but before the stacks are added. If five stacks of
                    // the types it refers to move the ability, the buff works.
                    const float none = target->Parameter().GetFinalAbility(ability);
                    for (const int32_t type : {op->refStackType, op->reqStackType})
                        if (type != 0) target->ChangeParameter().Stacks.Add(&caster, ActorStackType(type), 0, 100, 5, -1);
                    if (target->Parameter().GetFinalAbility(ability) != none) return true;
                }
            }
        return false;
    }
    template <class Op>
    int Dead(Skill& skill, const SkillOpDataGroup& group, List<Ptr<Op>> SkillOpDataGroup::* list, const char* kind) {
        // Counts the operations without effect and prints a line for each; kind is used only in
        // that line.
        int dead = 0;
        for (const auto& op : group.*list) {
            if (Changes(skill, op, list)) continue;
            ++dead;
            std::printf("skill %d: %s changes nothing\n", skill.Type(), kind);
        }
        return dead;
    }

    // Members are made in this order, so the content is there before the field and outlives it,
    // and the three references are bound to actors the field has already added.
    const BattleContent content;
    PlainField field{1};
    Character& caster = field.Add(Hero, TeamFlagType::Red, {0, 0, 0}, false);
    Character& enemy = field.Add(Post, TeamFlagType::Blue, {2, 0, 0}, false);
    Character& hurt = field.Add(4, TeamFlagType::Red, {-2, 0, 0}, false);
};

TEST_F(SkillOperationsTest, EveryOperationOfEverySkillChangesSomething) {
    int skills = 0, dead = 0, summoned = 0;
    caster.Events().Summoned.Add([&](IActor&, IActor&) { ++summoned; });
    for (const auto& [type, data] : SkillRows().skillDataMap) {
        ++skills;
        int own = 0;
        if (data->HasTag(int32_t(SkillTagType::PassiveSlot))) {  // they count for good, not by use
            Learn(type, 9);
            const std::vector<float> with = State();
            // An empty setup takes the skill away again, so any difference from the first snapshot
            // is due to the skill. Passives that charge stacks are let off, because they may show
            // nothing until stacks are gathered.
            caster.ChangeParameter().Setup(caster.Parameter().Schema(), {});
            const bool gathers = !data->passiveOpGroup->stackChargeOp.empty();
            if (!gathers && State() == with) own = std::printf("skill %d: is known for nothing\n", type) > 0;
        } else {
            Skill& skill = *Learn(type, 1);
            for (size_t i = 0; i < data->opGroups.size(); ++i) {
                const SkillOpDataGroup& group = *data->opGroups[i];
                own += Dead(skill, group, &SkillOpDataGroup::damageOp, "damage");
                own += Dead(skill, group, &SkillOpDataGroup::drainOp, "drain");
                own += Dead(skill, group, &SkillOpDataGroup::healOp, "healing");
                own += Dead(skill, group, &SkillOpDataGroup::addBuffOp, "a buff");
                own += Dead(skill, group, &SkillOpDataGroup::addConditionOp, "a condition");
                own += Dead(skill, group, &SkillOpDataGroup::addStackOp, "a stack");
                own += Dead(skill, group, &SkillOpDataGroup::removeBuffOp, "the end of a buff");
                own += Dead(skill, group, &SkillOpDataGroup::removeConditionOp, "the end of a condition");
                own += Dead(skill, group, &SkillOpDataGroup::removeStackOp, "the end of a stack");
                own += Dead(skill, group, &SkillOpDataGroup::reduceCooldownOp, "a shorter cool-down");
                own += Dead(skill, group, &SkillOpDataGroup::addGlobalBuffOp, "a side's buff");
                // State() covers only the three actors, so a newcomer would not show in it. The
                // Summoned event is counted instead.
                if (skill.GetSummonOp(int32_t(i))) {
                    const int before = summoned;
                    caster.Exec(SummonCmd::Create(caster, skill, {.opIdx = int32_t(i), .pos = {0, 0, 3}, .range = 1.0f}));
                    // printf returns the number of characters written, so the comparison turns a
                    // printed complaint into 1. It is printed only if the count of summons did not
                    // move.
                    own += summoned == before && std::printf("skill %d: nobody comes\n", type) > 0;
                }
            }
        }
        // Counts skills, not operations: three idle operations in one skill still add 1.
        dead += own > 0;
    }
    std::printf("%d skills, %d with an operation that changes nothing\n", skills, dead);
    // With an empty table no skill could fail and the next check would pass for nothing.
    EXPECT_GT(skills, 400);
    EXPECT_EQ(dead, 0);
}

TEST_F(SkillOperationsTest, OfTwoLimitsToABlowTheLowerCounts) {
    constexpr int32_t Blow = 1011, StillTen = 18032;
    // Read from the skill's row, so the test follows the data. The cases hold only while this
    // value lies between 20 and 42: it must win against 42 and lose against 20.
    const float own = RowOf::Skill(StillTen)->opGroups.front()->addBuffOp.front()->fixAmount;
    const struct {
        bool hasOwn;
        float sides, most;  // percent of all his life
    } cases[] = {{false, 42, 42}, {true, 0, own}, {true, 42, own}, {true, 20, 20}};
    Skill& blow = *Learn(Blow, 1);
    // Added after Learn(), which sets the caster's parameters up anew. The blow has to exceed
    // every limit, or the loss measured would be its own strength and not the limit.
    caster.ChangeParameter().AddBuffDebuff(ActorAbilityType::PhyAtk, {.val = 1e7f});
    for (const auto& c : cases) {
        ActorParameterBase::SetupParam setup;
        if (c.hasOwn) setup.extraSkills = {Global::MakeLong(StillTen, 1)};
        if (c.sides > 0) setup.globalBuffOps = {ExtraBuffOpUtil::MakeOpVal(int32_t(ActorAbilityType::LimitDamageByMaxHp), c.sides)};
        enemy.ChangeParameter().Setup(enemy.Parameter().Schema(), setup);
        // Full life before each blow, so the missing share comes from this blow alone: a limit of
        // 42 leaves a ratio of 0.58, and 100 * (1 - 0.58) is 42.
        enemy.SetCurHp(enemy.MaxHp());
        ASSERT_TRUE(blow.Execute(enemy, 0, {}));
        EXPECT_NEAR(100 * (1 - enemy.CurHpRatio()), c.most, 0.1f) << "his own: " << c.hasOwn << ", his side's: " << c.sides;
    }
}

}  // namespace
}  // namespace game
