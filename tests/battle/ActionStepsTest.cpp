/*
 * Runs single steps of actions by hand on a small field and looks at what they leave behind:
 * states, health, places and angles. A test fills in a step, executes it on the hero and lets the
 * field step on in fixed intervals until the effect is due. Because nobody acts by himself, a
 * change in health or place can be traced to the step under test. The last test lets a clip run
 * through whole rounds instead and counts the steps it brings.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/stage/Prop.h"
#include "data/BalanceManager.h"
#include "data/SkillRecords.h"
#include "engine/physics/Collider.h"
#include "tests/battle/PlainBattle.h"

namespace game {
namespace {

using State = AnimationStateType;

/// One hero and two enemies in a row before him, 2 and 5 away. Only steps of actions move them.
class ActionStepsTest : public ::testing::Test {
protected:
    // The hero is turned along +z, where both enemies stand, and the field has begun and made one
    // step before a test touches it.
    ActionStepsTest() {
        hero.LookAt({0, 0, 10}, true);
        field.Begin();
        field.Step();
    }
    // Whole steps are made until the time is reached, so slightly more than asked may pass.
    // Expectations keep a distance from the exact moment for that reason.
    void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += BattleManualUpdator::DefaultUpdateInterval) field.Step();
    }
    // Key and clip name are set alike, since a step built by hand has no data row to take them
    // from.
    template <class Arg>
    static Arg In(const char* clip) {
        Arg arg;
        arg.key = arg.clipName = clip;
        return arg;
    }
    // This is the row itself and not a copy: what a test changes here holds for whoever reads the
    // table afterwards.
    static SkillData& Blow() { return *SkillRows().skillDataMap.Find(100)->get(); }
    void Gather(int32_t count) {
        hero.Exec(&AddStackCmd::Create(hero, hero, ActorStackType(Needed), ActorStackTag::None, count, -1, AddStackCmd::Endless));
    }

    static constexpr int32_t Needed = 5;
    // Members are made in this order: the content comes before the field that needs it, and the
    // field before the fighters it hands out by reference.
    const PlainContent content;
    PlainField field{1};
    Character& hero = field.Add(3, TeamFlagType::Red, {}, false);
    Character& near = field.Add(10001, TeamFlagType::Blue, {0, 0, 2}, false);
    Character& far = field.Add(10001, TeamFlagType::Blue, {0, 0, 5}, false);
};

TEST_F(ActionStepsTest, AnotherStateComesInTimeAndByWhatHeHasGathered) {
    Blow().requireStackType = Needed;
    struct {
        const char* what;
        float delay;
        // With nothing required there must still be something gathered: 0 required and 1 gathered
        // leads to Damage1, 0 and 0 to Down1. If too little is there, ignores decides between
        // staying in Attack1 and going to Down1.
        int32_t required, gathered;
        bool ignores;
        State expected;
    } cases[] = {
        {"at once", 0, 0, 1, false, State::Damage1},
        {"not yet", 5, 0, 1, false, State::Attack1},
        {"nothing gathered", 0, 0, 0, false, State::Down1},
        {"too little", 0, 2, 1, false, State::Down1},
        {"too little, and no way out", 0, 2, 1, true, State::Attack1},
        {"enough", 0, 2, 2, true, State::Damage1},
    };
    for (const auto& c : cases) {
        // Ten is more than a case gathers, so the next one starts from nothing.
        hero.Exec(&RemoveStackCmd::Create(hero, hero, ActorStackType(Needed), 10));
        if (c.gathered) Gather(c.gathered);
        // The way through Stay1 makes him enter Attack1 from another state, even where the case
        // before left him in it.
        hero.AnimationSystem().ResetState(State::Stay1, 0);
        hero.AnimationSystem().ResetState(State::Attack1, 0);
        auto arg = In<ActionArg::ChangeState>("Attack1");
        arg.state = "Damage1";
        arg.stateIfNoReqStack = "Down1";
        arg.delay.value = c.delay;
        arg.reqStackCount = c.required;
        arg.ignoreIfNoReqStack = c.ignores;
        arg.Execute(hero);
        const State next = hero.AnimationSystem().NextState();
        // The change may still be waiting as the next state or may have happened already; both
        // count as the answer.
        EXPECT_EQ(next == State::None ? hero.AnimationSystem().CurState() : next, c.expected) << c.what;
    }
    auto arg = In<ActionArg::ChangeState>("Attack1");
    arg.state = "Damage1";
    // Looked at after about 0.2 and 0.4 seconds, on either side of the delay of 0.3.
    arg.delay.value = 0.3f;
    hero.AnimationSystem().ResetState(State::Stay1, 0);
    hero.AnimationSystem().ResetState(State::Attack1, 0);
    arg.Execute(hero);
    Pass(0.2f);
    EXPECT_EQ(hero.AnimationSystem().CurState(), State::Attack1);
    Pass(0.2f);
    EXPECT_EQ(hero.AnimationSystem().CurState(), State::Damage1);
}

TEST_F(ActionStepsTest, AHitLeadsToAnotherOnlyWhereItReachedSomebody) {
    auto arg = In<ActionArg::Hit>("Attack1");
    // The circle of 2 reaches the near enemy and not the one at 5. The line of 6 that follows a
    // success reaches both, so the near one loses 150 twice and the far one 150 once.
    arg.hitAreas = {{.type = HitAreaType::Circle, .value = 2}};
    arg.hitSuccessInfo.useHitSuccessInfo = true;
    arg.hitSuccessInfo.targetAreas = {{.type = HitAreaType::Line, .value = 6, .value2 = 1}};
    arg.hitSuccessInfo.maxTargetNo = 2;
    const float whole = near.CurHp();
    hero.ActionSystem().SetDontValidateActionTarget(true);
    arg.Execute(hero);
    EXPECT_EQ(far.CurHp(), whole - 150);
    EXPECT_EQ(near.CurHp(), whole - 300);
    // Out of the circle, he leaves the first hit with nobody. Then the line mustn't come either,
    // although the far enemy still stands in it.
    near.SetPosition({20, 0, 0});
    arg.Execute(hero);
    EXPECT_EQ(far.CurHp(), whole - 150);
}

TEST_F(ActionStepsTest, LeapsEndBesideAPlaceAndTurnAsTheyAreTold) {
    struct {
        const char* what;
        // The offset is counted along the leap and not along the axes of the world. On a leap
        // towards +x, -1 forward ends at x = 3, and 1 to the right ends at z = -1.
        Vec3 offset;
        float turn;
        bool looks;
        Vec3 to;
        // The look goes to where he lands: from the origin to (4, 0, -1) that is about 104
        // degrees, and the turn of 180 makes 284.
        float angle;
    } cases[] = {
        {"straight", {}, 0, true, {4, 0, 0}, 90},
        {"without a look", {}, 0, false, {4, 0, 0}, 0},
        {"aside", {0, 0, -1}, 0, true, {3, 0, 0}, 90},
        {"to the right of it, looking back", {1, 0, 0}, 180, true, {4, 0, -1}, 284},
    };
    for (const auto& c : cases) {
        hero.SetPosition({});
        hero.SetAngle(0);
        hero.AnimationSystem().ResetState(State::Stay1, 0);
        hero.AnimationSystem().ResetState(State::Attack1, 0);
        // The action carries the place to leap to; the step below has only an offset from it.
        hero.ActionSystem().ExecuteAction(State::Attack1, 0, {ActionTargetType::Position, {}, Vec3{4, 0, 0}}, {});
        auto arg = In<ActionArg::Move>("Attack1");
        arg.type = ActionArg::Move::Kind::TargetingPosition;
        arg.maxDist = 6;
        arg.duration = 0.1f;
        arg.targetOffset = c.offset;
        arg.lookRotation = c.turn;
        arg.lookTargetPos = c.looks;
        arg.Execute(hero);
        // The turn is there as soon as the step is executed, before any time has passed.
        EXPECT_NEAR(hero.Angle(), c.angle, 1) << c.what;
        Pass(0.2f);
        // Multiplying by {1, 0, 1} drops the height, so the distance on the ground alone is
        // judged.
        EXPECT_LT(Length((hero.Position() - c.to) * Vec3{1, 0, 1}), 0.05f) << c.what;
    }
}

TEST_F(ActionStepsTest, AnAreaStrikesInEachOfItsTurnsAndNotAgainWhenItsTimeIsOver) {
    auto arg = In<ActionArg::CreateAoE>("Attack1");
    arg.originType = OriginType::Self;
    arg.range.value = 2;
    // Four intervals of 0.5 fit into the 2 seconds, but the one that ends together with the area
    // brings no blow: three blows of 150 are left.
    arg.interval.value = 0.5f;
    arg.duration.value = 2;
    arg.hitInfos = {{.executeOption = AoEHitExecuteType::Progress}};
    hero.ActionSystem().SetDontValidateActionTarget(true);
    const float whole = near.CurHp();
    arg.Execute(hero);
    // Twice the area's duration, so that a blow after its end would show in the sum.
    Pass(4);
    EXPECT_EQ(near.CurHp(), whole - 3 * 150);
}

TEST_F(ActionStepsTest, ACrateDoesntStepIntoWhatLiesInWait) {
    GameObject& crate = near.GetWorld().Create("Crate");
    // The crate lies within the area's range of 1 from the start. Were it to count as a visitor,
    // it would use up the single hit allowed, and the enemy who comes later would go unharmed.
    crate.SetPosition({0.8f, 0, 0});
    crate.SetLayer(LayerProp);
    crate.Add<Collider>().Set({}, {0.6f, 2, 0.6f}, 0);
    crate.Add<Prop>().isBreakable = true;
    auto arg = In<ActionArg::CreateAoE>("Attack1");
    arg.originType = OriginType::Self;
    arg.range.value = arg.colliderSize.x = 1;
    // Nine seconds outlast the test, so neither the interval nor the end of the area can be what
    // strikes.
    arg.interval.value = arg.duration.value = 9;
    arg.hitInfos = {{.executeOption = AoEHitExecuteType::Trigger}};
    arg.maxHitNo = 1;
    arg.endOnLastTrigger = true;
    hero.ActionSystem().SetDontValidateActionTarget(true);
    arg.Execute(hero);
    Pass(0.5f);
    const float whole = near.CurHp();
    // The enemy gets his colliders first and is then set down within the range, so that his coming
    // can set the area off.
    near.ModelData().SetupColliders();
    near.SetPosition({0, 0, 0.5f});
    Pass(0.5f);
    EXPECT_EQ(near.CurHp(), whole - 150);
}

/// He hears of his own deeds only what a server sends back, and this one sends nothing.
TEST_F(ActionStepsTest, WhatSomebodyShrugsOffIsSeenAlsoWhereAServerDecides) {
    // It claims control over everybody and swallows the commands, so nothing comes back that could
    // raise the event a second time.
    struct : BattleLink {
        bool HasControl(const IActor&) const override { return true; }
        void Send(IActor&, std::span<ActorCmd* const>) override {}
    } silent;
    // A chance of 100 leaves nothing to luck.
    near.ChangeParameter().SetExtraBuffOps({ExtraBuffOpUtil::MakeOpVal(int32_t(ActorAbilityType::CCFrozenIgnChance), 100)});
    std::vector<ActorConditionType> seen;
    near.Events().ConditionIgnored.Add([&](IActor&, IActor*, ActorConditionType type) { seen.push_back(type); });
    hero.SetLink(&silent);
    AddConditionCmd::Param frost;
    frost.type = ActorConditionType::Frozen;
    // No command comes of it, and yet the event must be heard after the next step.
    EXPECT_FALSE(AddConditionCmd::Create(hero, &hero, near, 100, frost));
    field.Step();
    // The link is a local of this test while the hero belongs to the fixture, so he must let go of
    // it before it is gone.
    hero.SetLink(nullptr);
    EXPECT_EQ(seen, std::vector{ActorConditionType::Frozen});
}

TEST_F(ActionStepsTest, NobodyDoesWhileHeGathersStrengthWhatMustWaitForIt) {
    ActionArg::SetGradation step;
    ActionArg::Condition condition;
    // Charge holds the step back while strength is being gathered. Without a charge it may run,
    // during one of 0.2 seconds it may not, and after 0.3 it may again.
    condition.type = ActionArg::Condition::Kind::Charge;
    step.conditions.push_back(condition);
    EXPECT_TRUE(step.CanExecute(hero));
    hero.ActionSystem().BeginCharge(State::Attack1, 0.2f);
    EXPECT_FALSE(step.CanExecute(hero));
    Pass(0.3f);
    EXPECT_TRUE(step.CanExecute(hero));
}

/// He stands there for rounds of one second.
TEST(ActionRoundsTest, StepsOfAClipThatRepeatsComeInEachRound) {
    const PlainContent content;
    // Set before the field and its hero are made, so that whatever they load is this one step, at
    // half of the clip.
    RuntimeActionData::load = [](const String&) {
        return Json::Parse(R"({"datas":[{"key":"breath","type":"Random","clipName":"Stay1","time":0.5,"value":"breath@{}"}]})");
    };
    PlainField field(1);
    Character& hero = field.Add(3, TeamFlagType::Red, {}, false);
    int breaths = 0;
    hero.Events().ActionArgExecuted.Add([&](IActor&, const ActionArg::Header&) { ++breaths; });
    field.Begin();
    // The step falls at 0.5, 1.5 and 2.5 seconds. The run ends at about 3.2, well before the next
    // at 3.5.
    for (float passed = 0; passed < 3.2f; passed += BattleManualUpdator::DefaultUpdateInterval) field.Step();
    EXPECT_EQ(breaths, 3);
}

}  // namespace
}  // namespace game
