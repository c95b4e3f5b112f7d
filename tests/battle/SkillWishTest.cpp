/*
 * Runs battles frame by frame to check how a skill that is asked for comes to be used: when it
 * starts, whom it is meant for and when the request is dropped. The fixture builds the content and
 * a battle, and its helpers drive a wish until the skill is under way. Other tests press buttons
 * through a UICollider, or move foes and fire events by hand. Loops that wait for something are
 * bounded by battle time, and a check after them tells success from running out.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/SkillButtons.h"
#include "battle/show/screen/SkillWish.h"
#include "data/tables/BattleTables.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

class SkillWishTest : public testing::Test {
protected:
    // The stage is asked each time, so a test that hands control to another hero has to keep the
    // former one in a reference first.
    IActor& Hero() { return *Stage::PlayerActor(); }
    Skill& SkillAt(size_t place) { return *Hero().SkillSystem().ControllSkills().at(place); }
    // Categories are compared, not the states themselves, so any state of the same category as the
    // first animation counts.
    bool Plays(const Skill& skill) {
        using Utility = AnimationStateUtility;
        return Utility::Category(Hero().AnimationSystem().CurState()) == Utility::Category(skill.FirstAnimation());
    }
    /// The sword is tapped all the time. False: the skill hasn't begun by then.
    bool Begins(SkillWish& wish, const Skill& skill, double within) {
        constexpr float Frame = 1 / 30.0f;
        // The wish is followed before the frame, so that the frame can carry out what it orders. A
        // skill that already plays ends the loop before either call.
        for (const double end = battle.Seconds() + within; battle.Seconds() < end && !Plays(skill);) {
            Hero().AISystem().CancelReservedAction(false, true);
            wish.Follow(&skill, Frame);
            battle.Frame(Frame);
        }
        return Plays(skill);
    }
    // Declared ahead of battle, so that it is built before it and destroyed after it.
    BattleContent content;
    BattleRunner battle{101050, 1, "Yard", 10, true};
    static constexpr size_t First = 1, Second = 2;  // after the great one
};

TEST_F(SkillWishTest, AskedForInTheMiddleOfAnotherItFollowsThoughTheSwordIsTapped) {
    SkillWish first, second;
    first.Make(SkillAt(First), {}, true);
    ASSERT_TRUE(Begins(first, SkillAt(First), 8));
    second.Make(SkillAt(Second), {}, true);
    EXPECT_TRUE(Begins(second, SkillAt(Second), 3));
    // Begins stops right after the frame in which the skill starts, before the wish has been
    // followed again. This call, with no time passing, lets it see that and stop waiting.
    second.Follow(&SkillAt(Second), 0);
    EXPECT_FALSE(second.Waits());
}

TEST_F(SkillWishTest, WithNobodyNearItIsKeptUntilSomebodyIs) {
    const auto nearest = [this] { return ActorFinder::FindNearestActorInRange({.actor = Hero()}, Hero().Position(), 4); };
    // With somebody within 4 from the outset, the last check would say nothing about waiting.
    ASSERT_FALSE(nearest());
    SkillWish wish;
    wish.Make(SkillAt(First), {}, true);
    ASSERT_TRUE(Begins(wish, SkillAt(First), 8));
    EXPECT_TRUE(nearest());
}

TEST_F(SkillWishTest, HeWalksUpToWhoeverIsInSightAndWhoeverLeadsHimElsewhereTakesTheWishBack) {
    constexpr float Frame = 1 / 30.0f;
    SkillWish wish;
    wish.Make(SkillAt(First), {}, true);
    while (battle.Seconds() < 8 && !SkillWish::WalksUp(Hero())) {
        wish.Follow(&SkillAt(First), Frame);
        battle.Frame(Frame);
    }
    ASSERT_TRUE(SkillWish::WalksUp(Hero()));
    Hero().AISystem().CancelReservedAction(true, false);
    // The order leads him 2 behind his own back. It has to be given before Follow, which is to
    // notice it and drop the wish.
    ASSERT_TRUE(Hero().ControlSystem().CommandMoveTo(Hero().Position() - Hero().Forward() * 2.0f));
    wish.Follow(&SkillAt(First), Frame);
    EXPECT_FALSE(wish.Waits());
}

/// While the battle plays itself a touch only asks for it: it has to fall on somebody, not as far away as it reaches.
TEST(SkillWish, AskedForItFallsOnWhoeverIsNear) {
    const BattleContent content;
    BattleRunner battle(101050, 1, "Yard", 10);
    Skill* thrown = nullptr;
    for (const auto& hero : Stage::PlayerGroup()->Actors())
        for (Skill* skill : hero->SkillSystem().ControllSkills()) {
            // A skill may have no control data, hence the null check below. If several can be
            // aimed freely, the last one found is used.
            const SkillControlData* control = SkillControlDataTable::Instance().GetSkillControlData(
                hero->ModelData().modelName.View(), AnimationStateUtility::Str(skill->NextAnimation()));
            if (control && control->controlType == SkillControlType::FreePosition) thrown = skill;
        }
    ASSERT_TRUE(thrown);
    IActor& hero = thrown->Body();
    const auto nearest = [&] {
        // This is 2 short of the full range, so that the foe stands clearly nearer than the
        // farthest point: with a range of 8, within 6.
        return ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), thrown->GetActionRange() - 2);
    };
    while (!nearest() && battle.Seconds() < 30) battle.Frame(1 / 30.0f);
    const IActor* foe = nearest();
    ASSERT_TRUE(foe);
    GameObject& button = hero.GetWorld().Create("Button");
    UICollider& touched = button.Add<UICollider>();
    button.Add<UIControlActorSkillController_Joystick>().Set(thrown);
    PlayerController::Instance().SetIsActive(true);
    // Kept short, so that the foe just found is still the nearest when the button is pressed.
    battle.Frame(0.01f);
    touched.Pressed(true);
    const auto& mind = dynamic_cast<const AISystem&>(hero.AISystem());
    // The request may sit in either place: the next one is looked at when nothing is current.
    const auto& asked = mind.CurrentReserved().state != AnimationStateType::None ? mind.CurrentReserved() : mind.NextReserved();
    EXPECT_EQ(asked.target.target.Get(), foe);
}

TEST_F(SkillWishTest, HisGreatMomentShowsAtWhomHeAimsAndNobodyElse) {
    ActorManager& actors = ActorManager::Instance();
    std::vector<IActor*> foes;
    while ((foes.size() < 2 || !Hero().AISystem().GetTarget(true)) && battle.Seconds() < 30) {
        battle.Frame(1 / 30.0f);
        foes = ActorFinder::FindActorsInRange({.actor = Hero()}, Hero().Position(), 99);
        // The last foe goes 5 to one side and the rest 2 to the other, so that the hero fights a
        // near one and the last is left to be aimed at. It is repeated after every frame, as foes
        // may move and the list may change.
        for (IActor* foe : foes) foe->SetPosition(Hero().Position() + Vec3{foe == foes.back() ? -5.0f : 2.0f, 0, 0});
    }
    const IActor* fought = Hero().AISystem().GetTarget(true);
    ASSERT_TRUE(foes.size() > 1 && fought && fought != foes.back());
    IActor* meant = foes.back();
    // No frame runs from here on, so both stay true for all three aims: the foe is at -5 along x
    // from the hero, and the way to him is -1 along x.
    const Vec3 place = meant->Position(), way = Normalized(place - Hero().Position());
    // The same foe is named in three ways: himself, his place and the direction to him.
    for (const ActionTarget& aim : std::vector<ActionTarget>{
             {ActionTargetType::Actor, meant, {}}, {ActionTargetType::Position, {}, place}, {ActionTargetType::Direction, {}, way}}) {
        Hero().ActionSystem().ExecuteAction(SkillAt(0).FirstAnimation(), 0, aim, {});
        actors.AddFocusTimeState(Hero(), false);  // only where somebody looks it begins by itself
        ActionArg::BeginFocusTime().Execute(Hero());
        EXPECT_TRUE(actors.IsInFocusTimeAsTarget(*meant)) << int(aim.type);
        EXPECT_FALSE(actors.IsInFocusTimeAsTarget(*fought)) << int(aim.type);
        // Taken back, so that the next aim isn't judged by what this one left behind.
        actors.RemoveFocusTimeState(Hero());
    }
}

/// Between two fights somebody is hurt: nobody waits for foes then, and no foe is meant.
TEST_F(SkillWishTest, WhoeverMendsDoesItWithNobodyToFight) {
    constexpr int32_t Linsa = 6;
    GameCharacterCreateParam param;
    param.type = ActorType::Hero;
    param.schema = GameCharacterMaker::MakeStranger(Linsa, 10);
    param.pos = Hero().Position();
    param.teamFlag = TeamFlagType::Red;
    // The hurt one is bound before control changes hands, while Hero() still gives the first hero.
    IActor &hurt = Hero(), &healer = *GameCharacterMaker::Create(param);
    Stage::PlayerGroup()->Add(healer, false);
    Stage::PlayerGroup()->ChangeControlActor(&healer);
    PlayerController::Instance().Follow(*Stage::Instance());
    PlayerController::Instance().SetIsActive(true);
    for (const auto& foe : ActorManager::Instance().Actors())
        if (foe->IsEnemyOf(healer)) foe->SetPosition(healer.Position() + Vec3{-30, 0, 0});
    // With full life there would be nothing to mend, and the last check could not see a rise.
    hurt.SetCurHp(hurt.MaxHp() / 3);
    const float before = hurt.CurHp();
    EXPECT_EQ(AIUtil::GetTargetOfSkill(healer, SkillAt(First)), &hurt);

    GameObject& button = healer.GetWorld().Create("Button");
    UICollider& touched = button.Add<UICollider>();
    button.Add<UIControlActorSkillController_Joystick>().Set(&SkillAt(0));
    battle.Frame(0.01f);
    touched.Pressed(true);
    touched.Pressed(false);
    // Two seconds of battle, to leave the healing time to arrive.
    for (int i = 0; i < 20; ++i) battle.Frame(0.1f);
    EXPECT_GT(hurt.CurHp(), before);
}

/// A friend's button. What it still waits for when a combo's time is up would go off by itself a wave later.
TEST_F(SkillWishTest, AFriendsNextStepIsForgottenWithItsCombo) {
    GameObject& object = Hero().GetWorld().Create("Button");
    UICollider& touched = object.Add<UICollider>();
    auto& button = object.Add<UINonControlActorSkillController>();
    button.Set(&SkillAt(First));
    battle.Frame(0.1f);
    touched.Pressed(true);
    touched.Pressed(false);
    // The tap has to leave a request waiting, or the last check would hold with nothing forgotten.
    ASSERT_TRUE(button.IsSkillReserved());
    // Neither step 0 of this skill nor the -1 of another one may clear the request; the -1 of the
    // button's own skill does.
    Hero().Events().SkillGradationDone(Hero(), SkillAt(First), 0);
    Hero().Events().SkillGradationDone(Hero(), SkillAt(Second), -1);
    EXPECT_TRUE(button.IsSkillReserved());
    Hero().Events().SkillGradationDone(Hero(), SkillAt(First), -1);
    EXPECT_FALSE(button.IsSkillReserved());
}

}  // namespace
}  // namespace game
