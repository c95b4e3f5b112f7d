/*
 * Tests how actors choose targets, carry out orders and work together. The MindTest cases use a
 * small walled field and actors whose animation and blows are replaced by Puppet and Striker, so
 * that movement and decisions come from the real control and AI systems without any damage being
 * dealt. The HelpTest and PetMindTest cases use PlainField and its actors instead and check when
 * friends help the player and how a pet follows. Many tests repeat hit points or positions at each
 * step to hold the situation still while time runs.
 */
#include <set>

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "data/TeamRecords.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "tests/battle/PlainBattle.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using State = AnimationStateType;

/// Plays every state at once, and a blow for half a second.
struct Puppet : IAnimationSystem {
    void Init(IActor& actor) override {
        body = &actor;
        actor.Events().TimeUpdate.Add([this](float seconds, bool) {
            // The time left is counted down in attack states alone, since the second operand isn't
            // evaluated otherwise. Going back to Stay1 is what allows the next blow.
            if (AnimationStateUtility::IsAttackState(state) && (left -= seconds) <= 0) ChangeState(State::Stay1);
        });
    }
    State CurState() const override { return state; }
    float Speed() const override { return 1; }
    bool CanChangeState(State) const override { return true; }
    bool ChangeState(State next) override {
        left = 0.5f;
        // The state is already the new one when the listeners run, so they see it if they ask for
        // CurState. The exchange hands them the former one.
        body->Events().AnimationStateChanged(*body, std::exchange(state, next), next);
        return true;
    }
    IActor* body = nullptr;
    State state = State::Stay1;
    float left = 0;
};

/// Has one blow and counts it.
struct Striker : ActionSystem {
    static constexpr float Reach = 1.5f;
    // The base class is set up first. The body is kept here as well for the distance and the
    // animation of a blow.
    void Init(IActor& actor) override {
        ActionSystem::Init(actor);
        body = &actor;
    }
    float DefaultAttackRange() const override { return Reach; }
    State NextDefaultAttackState() const override { return State::Attack1; }
    // Refuses a new blow until the Puppet has finished the last one, so the counter rises by one
    // for each half second at most.
    bool CanExecute(State, bool) const override { return !AnimationStateUtility::IsAttackState(body->AnimationSystem().CurState()); }
    // Notes the blow and starts its animation but hurts nobody, so fighters can go on striking
    // each other for as long as a test needs.
    bool ExecuteAction(State state, int64_t, const game::ActionTarget& aim, std::optional<Vec3>) override {
        ++blows;
        struck = aim.target;
        // The distance is taken at the moment of the blow. Later movement therefore can't hide a
        // blow struck from too far away.
        furthest = std::max(furthest, MathHelper::ActorDistanceWithRadius(body->Position(), *aim.target));
        return body->AnimationSystem().ChangeState(state);
    }
    IActor* body = nullptr;
    int blows = 0;
    Ref<IActor> struck;
    float furthest = 0;
};

class MindTest : public GameFixture {
protected:
    MindTest() {
        // The loader is static and shared. It reads the real trees from the content folder and is
        // taken back in the destructor, so no later test depends on it.
        BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
        ActorManager::Instance().Playable = true;
        // A field of 20 by 20 with a wall across that leaves a gap of 2 at its far end.
        GameObject& field = app.GetWorld().Create("Ground");
        field.Add<Ground>();
        const auto add = [&](int layer, Vec3 center, Vec3 size) {
            GameObject& object = app.GetWorld().Create("Part", &field);
            object.SetLayer(layer);
            object.Add<Collider>().Set(center, size, 0);
        };
        // The slab is 2 high around y = -1, so its top is at 0, where the actors stand. It reaches
        // from -10 to 10 in x and z.
        add(LayerNavMesh, {0, -1, 0}, {20, 2, 20});
        // The wall covers z from -10 to 8 and x from -0.25 to 0.25. The way from one side to the
        // other leads through z between 8 and 10.
        add(LayerWall, {0, 1, -1}, {0.5f, 2, 18});
    }
    ~MindTest() override { BehaviorTree::load = nullptr; }

    // Makes a hero for the red team and an Npc for the others. The actor is registered with the
    // manager last, when it has its place and its systems.
    Character& Fighter(TeamFlagType team, Vec3 position) {
        Character& actor = app.GetWorld().Create("Fighter").Add<Character>();
        actor.ActorType = team == TeamFlagType::Red ? ActorType::Hero : ActorType::Npc;
        actor.TeamFlag = team;
        actor.SetPosition(position);
        actor.AddSystem<Puppet>();
        actor.AddSystem<Striker>();
        actor.AddSystem<ControlSystem>();
        actor.AddSystem<AISystem>();
        ActorManager::Instance().Add(actor);
        return actor;
    }
};

TEST_F(MindTest, AnOrderLeadsAHeroAroundAWall) {
    Character& hero = Fighter(TeamFlagType::Red, {-4, 0, 0});
    ASSERT_TRUE(hero.ControlSystem().CommandMoveTo({4, 0, 0}));
    float gap = 0;
    for (int frame = 0; frame < 240 && hero.ControlSystem().HasMoveCommand(); ++frame) {
        Frames(1);
        const Vec3 at = hero.Position();
        // The wall is tested in each frame, because the end position alone wouldn't tell which way
        // he took.
        ASSERT_FALSE(std::abs(at.x) < 0.25f && at.z < 8) << "he walked through the wall at " << at.z;
        // Keeps the z at which he passes the line of the wall. If he doesn't cross it, this stays
        // 0 and the check below fails.
        if (std::abs(at.x) < 0.5f) gap = at.z;
    }
    EXPECT_GT(gap, 8);
    EXPECT_LT(MathHelper::Distance2D(hero.Position(), {4, 0, 0}), 0.15f);
    EXPECT_FALSE(hero.ActionSystem().IsMoving());
}

TEST_F(MindTest, TheSameOrderAgainDoesntBeginTheWalkAnew) {
    constexpr Vec3 Place{4, 0, 0};
    GameObject& lamp = app.GetWorld().Create("Lamp", &app.GetWorld().Find<Ground>()->Object());
    // The lamp stands on the goal itself, so the walk has to end beside the place that was
    // ordered. The same order can't be recognized by comparing that place with the end of the
    // path.
    lamp.SetLayer(LayerWall);
    lamp.Add<Collider>().Set(Place + Vec3{0, 1, 0}, {1, 2, 1}, 0);  // one can't stand where it stands
    Character& hero = Fighter(TeamFlagType::Red, {-4, 0, 0});
    hero.AISystem().SetEnabled(false);  // he is led
    MoveTask::Play(hero, MoveType::Formation, Place);
    const MoveTask* walk = hero.ActionSystem().Task<MoveTask>(true);
    const size_t corners = walk->wayPoints.size();
    // Waits until he has the first corners behind him. A path laid again from here would start at
    // another point and need fewer corners, which is what the count at the end would show.
    for (int frame = 0; frame < 200 && walk->pathIndex < 2; ++frame) Frames(1);
    ASSERT_EQ(walk->pathIndex, 2) << "he is on his way round the wall";
    MoveTask::Play(hero, MoveType::Formation, Place);
    EXPECT_EQ(walk->wayPoints.size(), corners);
}

TEST_F(MindTest, WhoWasPushedOffTheGroundComesBackWhenTold) {
    Character& hero = Fighter(TeamFlagType::Red, {-4, 0, 0});
    Frames(1);
    // Moves the object directly and not through the actor. The ground ends at x = -10, so he
    // stands one unit outside it.
    hero.Object().SetPosition({-11, 0, 0});
    ASSERT_TRUE(hero.ControlSystem().CommandMoveTo({-8, 0, 0}));
    for (int frame = 0; frame < 120 && hero.ControlSystem().HasMoveCommand(); ++frame) Frames(1);
    EXPECT_LT(MathHelper::Distance2D(hero.Position(), {-8, 0, 0}), 0.15f);
}

TEST_F(MindTest, AnActionOrderedOnTheWayEndsTheWalkForGood) {
    Character& hero = Fighter(TeamFlagType::Red, {-8, 0, 0});
    ASSERT_TRUE(hero.ControlSystem().CommandMoveTo({-8, 0, 8}));
    // Ten frames bring him onto the way but not near the goal 8 units off, so standing still later
    // can't be mistaken for having arrived.
    Frames(10);
    ASSERT_TRUE(hero.ActionSystem().IsMoving());
    EXPECT_EQ(hero.AISystem().BehaviorTree()->Doing(), "ProcessUserCommand");
    // Breaks off the branch that carries out the order. If the order were still kept, the tree
    // would take it up again and he would walk on during the next 20 frames.
    hero.AISystem().Restart();
    const Vec3 there = hero.Position();
    Frames(20);
    EXPECT_LT(MathHelper::Distance2D(hero.Position(), there), 0.2f);
}

TEST_F(MindTest, TwoEnemiesMeetAndStrikeEachOtherWithinReach) {
    Character& hero = Fighter(TeamFlagType::Red, {-5, 0, 0});
    Character& enemy = Fighter(TeamFlagType::Blue, {5, 0, 0});
    // The wall stands between them, so they have to come round through the gap before the first
    // blow. What is left of the frames must suffice for more than three blows from each.
    Frames(200);
    for (const auto& [one, other] : {std::pair{&hero, &enemy}, std::pair{&enemy, &hero}}) {
        const auto& deeds = static_cast<const Striker&>(one->ActionSystem());
        EXPECT_GT(deeds.blows, 3);
        EXPECT_EQ(deeds.struck.Get(), other);
        EXPECT_LE(deeds.furthest, Striker::Reach);
    }
}

TEST_F(MindTest, HeroesRunFromUnderAnAnnouncedBlow) {
    Character& hero = Fighter(TeamFlagType::Red, {-5, 0, 0});
    Character& enemy = Fighter(TeamFlagType::Blue, {-5, 0, 1});
    hero.FixedMaxHp = enemy.FixedMaxHp = 1000;
    // The enemy neither attacks nor moves, so the announced circle is the one reason left for the
    // hero to go away.
    enemy.AISystem().SetEnabled(false);
    ActionArg::ShowWarningMark mark;
    // No skill is carried out here, so the mark mustn't depend on one. The warning keeps a pointer
    // to it, and it has to live until the frames have run.
    mark.dontRemoveOnSkillDone = true;
    mark.duration = 4;
    WarningInfo warning;
    warning.arg = &mark;
    warning.pos = hero.Position();
    warning.radius = 2;
    warning.duration = mark.duration;
    enemy.ActionSystem().AddWarningInfo(warning);
    Frames(70);  // left to himself he sees it late
    // He starts in the middle of the circle, and his whole body has to be outside it: the distance
    // is more than 2 plus his own radius.
    EXPECT_GT(MathHelper::Distance2D(hero.Position(), warning.pos), warning.radius + hero.Radius());
}

TEST_F(MindTest, WhoIsCalledTogetherComesAndIsThenFreeAgain) {
    Character &leader = Fighter(TeamFlagType::Red, {-5, 0, 0}), &hero = Fighter(TeamFlagType::Red, {-8, 0, -6});
    const auto group = ActorGroup::Create(false);
    group->Add(leader, true);
    group->Add(hero, false);
    // The point is on the same side of the wall as both of them and more than 12 units from the
    // hero, so coming within 2 of it means a real walk.
    group->AssemblePos = Vec3{-4, 0, 6};
    group->AssembleUntilSuccess = true;
    group->AddGroupAI(ActorGroup::AIType::Assemble);
    float nearest = 100;
    for (int frame = 0; frame < 400 && group->HasGroupAI(ActorGroup::AIType::Assemble); ++frame) {
        Frames(1);
        // The smallest distance is kept, since where he stands in the last frame may not be the
        // nearest he came.
        nearest = std::min(nearest, MathHelper::Distance2D(hero.Position(), *group->AssemblePos));
    }
    EXPECT_LT(nearest, 2);
    EXPECT_FALSE(group->HasGroupAI(ActorGroup::AIType::Assemble));
}

TEST_F(MindTest, WhoIsCalledWhereNobodyGetsComesNearItAndIsThenFreeAgain) {
    // The first place is 4 units beyond the edge at z = -10, so even at the edge he is 4 away from
    // it. The second lies inside the wall. The hero starts about 16 and 11 units away from them.
    for (const Vec3 called : {Vec3{-6, 0, -14}, Vec3{0, 0, -6}}) {  // off the ground, and in the wall
        Character &leader = Fighter(TeamFlagType::Red, {-5, 0, 0}), &hero = Fighter(TeamFlagType::Red, {-8, 0, 2});
        const auto group = ActorGroup::Create(false);
        group->Add(leader, true);
        group->Add(hero, false);
        group->AssemblePos = called;
        group->AssembleUntilSuccess = true;
        group->AddGroupAI(ActorGroup::AIType::Assemble);
        float nearest = 100;
        for (int frame = 0; frame < 400 && group->HasGroupAI(ActorGroup::AIType::Assemble); ++frame) {
            Frames(1);
            nearest = std::min(nearest, MathHelper::Distance2D(hero.Position(), called));
        }
        EXPECT_LT(nearest, 7) << called.z;  // of more than eleven: how near he gets is also a matter of luck
        // The group's order has to be given up although its place can't be reached, or it would
        // hold the hero for good. The loop's limit of 400 frames ends the test if it isn't.
        EXPECT_FALSE(group->HasGroupAI(ActorGroup::AIType::Assemble)) << "he would never fight again " << called.z;
    }
}

TEST_F(MindTest, MinionsAndGuardiansChooseForTheirSide) {
    const auto make = [&](TeamFlagType team, ActorType type, Vec3 at) -> Character& {
        Character& actor = Fighter(team, at);
        actor.ActorType = type;
        // The actor's own AI is off, so everybody stays put and the distances below hold. The mind
        // under test is made apart and updated by hand.
        actor.AISystem().SetEnabled(false);
        actor.FixedMaxHp = 1000;
        actor.SetCurHp(1000);
        return actor;
    };
    using enum TeamFlagType;
    // Seen from the body, the wild one is 0.5 away, the nearest hero 1, the hated one 1.2 and the
    // far one 6. The minion passes over the wild one, although he is closer.
    Character& body = make(Blue, ActorType::Minion, {-5, 0, 0});
    Character& ally = make(Blue, ActorType::Hero, {-9, 0, -9});
    Character& nearest = make(Red, ActorType::Hero, {-4, 0, 0});
    Character& wild = make(Red, ActorType::Npc, {-5, 0, 0.5f});
    Character& hated = make(Red, ActorType::Hero, {-5, 0, -1.2f});
    Character& far = make(Red, ActorType::Hero, {-5, 0, 6});
    using Choice = std::pair<const IActor*, const IActor*>;
    const auto choose = [&](const char* brain) {
        // Each call makes a new mind, so points given in one choice don't reach the next.
        const auto mind = BrainCreator::Create(body, brain);
        mind->UpdateByTime(0.1f);
        const IActor* first = mind->GetTarget(true);
        mind->AddAggroPoint(far, 500);
        // The points are in place by now, but 0.1 s is too short for a new choice. After another
        // full second the minion turns to the far one and the guardian keeps his target.
        mind->UpdateByTime(0.1f);
        EXPECT_EQ(mind->GetTarget(true), first) << "he chooses once a second";
        mind->UpdateByTime(1);
        return Choice(first, mind->GetTarget(true));
    };
    EXPECT_EQ(choose("minion"), Choice(&nearest, &far)) << "the nearest who counts, then whoever hurts him";
    EXPECT_EQ(choose("guardian"), Choice(&wild, &wild)) << "nobody is worth a step";
    // The blow falls before the next guardian is made. What he goes by must therefore be
    // remembered outside his own mind.
    ally.Events().Damaged(ally, {.attacker = &hated, .hitType = HitTypeDefine::Melee, .amount = 100});
    EXPECT_EQ(choose("guardian").first, &hated) << "he has hurt a hero of the guardian's side";
}

TEST_F(MindTest, WhoHurtsOneIsRememberedByTheShareOfALifeAndForTwoSeconds) {
    Character& hero = Fighter(TeamFlagType::Red, {-5, 0, 0});
    Character& enemy = Fighter(TeamFlagType::Blue, {5, 0, 0});
    enemy.FixedMaxHp = 400;
    enemy.SetCurHp(400);
    enemy.AISystem().ChangeBehaviorTree("Npc_Common");  // its former mind hears nothing more
    const auto hit = [&](int32_t type) { enemy.Events().Damaged(enemy, {.attacker = &hero, .hitType = type, .amount = 50}); };
    hit(HitTypeDefine::Melee);
    // 50 of 400 hit points are an eighth of a life, and a whole life counts 1000: 125 points.
    EXPECT_EQ(enemy.AISystem().GetAggroPoint(hero), 125);
    // Poison adds nothing, so the two melee blows make 250 and not 375.
    hit(HitTypeDefine::Poisoning);
    hit(HitTypeDefine::Melee);
    EXPECT_EQ(enemy.AISystem().GetAggroPoint(hero), 250);
    // The 42 frames take a little over two seconds, after which the points are gone.
    Frames(42);
    EXPECT_EQ(enemy.AISystem().GetAggroPoint(hero), 0);
}

TEST_F(MindTest, TacticsNameTheEnemy) {
    // Gives each of the four races a role of the same number, so the number passed to the helper
    // below decides both.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap": {
        "1": {"type": 1, "roleType": 1}, "2": {"type": 2, "roleType": 2}, "4": {"type": 4, "roleType": 4}, "8": {"type": 8, "roleType": 8}}})"}};
    const auto hero = [this](int32_t role, float z) -> Character& {
        Character& actor = Fighter(TeamFlagType::Red, {-9, 0, z});
        const auto record = std::make_shared<ActorSchema>();
        record->race = role;
        actor.SetParameter(std::make_shared<ActorParameter>());
        actor.ChangeParameter().Setup(record, {});
        return actor;
    };
    // They stand in a row behind each other, so the distance from the body is the amount of z. The
    // first two are just 0.04 apart: nearly equal, so that something other than distance can
    // decide between them.
    Character &specialist = hero(4, -2), &besideHim = hero(4, -2.04f), &supporter = hero(2, -4), &warrior = hero(1, -6),
              &assassin = hero(8, -8);
    Character &body = Fighter(TeamFlagType::Blue, {-9, 0, 0}), &companion = Fighter(TeamFlagType::Blue, {-9, 0, 8});
    using enum AITargetTacticsType;
    const auto meant = [&](AITargetTacticsType tactics) { return body.AISystem().Brain()->GetEnemyByAITargetTactics(tactics); };
    EXPECT_EQ(meant(Protection), &specialist) << "nobody is hurt: the nearest";
    // The points are given to the companion, not to the body that is asked. Protection then moves
    // from the nearest to the warrior, who has the most points, 200 against 100.
    companion.AISystem().Brain()->AddAggroPoint(supporter, 100);
    companion.AISystem().Brain()->AddAggroPoint(warrior, 200);
    // The specialist now has somebody after him. FreeRoll and Auto therefore go to the one beside
    // him, though he is a little farther away.
    specialist.AISystem().AddTargeter(companion);
    struct {
        AITargetTacticsType tactics;
        const IActor* target;
    } cases[] = {{Protection, &warrior},     {FreeRoll, &besideHim},     {Destruction, &warrior},
                 {Assassination, &assassin}, {Interception, &supporter}, {Auto, &besideHim}};
    for (const auto& c : cases) EXPECT_EQ(meant(c.tactics), c.target) << int32_t(c.tactics);
    // With the assassin out of reach the tactic takes somebody else instead of nobody: here the
    // specialist, who stands nearest.
    assassin.CantBeTarget = true;
    EXPECT_EQ(meant(Assassination), &specialist);

    // Whom it means knows it, and whoever begins anew is nobody's enemy any more.
    body.AITargetTactics = int32_t(Interception);
    // One frame lets the body's own AI choose by the tactics just set. The chosen one counts him
    // as a targeter.
    Frames(1);
    EXPECT_EQ(body.AISystem().GetTarget(true), &supporter);
    EXPECT_EQ(supporter.AISystem().TargeterCount(), 1);
    companion.AISystem().ResetTarget(false);
    EXPECT_EQ(companion.AISystem().GetAggroTarget(), nullptr);
}

TEST_F(MindTest, HealingGoesToWhoeverNeedsItMost) {
    Character& healer = Fighter(TeamFlagType::Red, {-5, 0, 0});
    Character& first = Fighter(TeamFlagType::Red, {-5, 0, 2});
    Character& second = Fighter(TeamFlagType::Red, {-5, 0, 4});
    SkillData data;
    // A skill with a single heal operation, so its target type alone says who may be chosen.
    data.opGroups.push_back(std::make_shared<SkillOpDataGroup>());
    data.opGroups[0]->healOp.push_back(std::make_shared<SkillHealOpData>());
    struct {
        float own, first, second;
        TargetType type;
        const IActor* target;
    } cases[] = {
        {100, 70, 40, TargetType::FriendAndSelf, &second}, {30, 70, 40, TargetType::FriendAndSelf, &healer},
        {30, 70, 40, TargetType::Friend, &second},         {95, 85, 100, TargetType::FriendAndSelf, nullptr},
        {85, 85, 100, TargetType::FriendAndSelf, &healer}, {85, 100, 100, TargetType::Friend, nullptr},
    };
    for (const auto& c : cases) {
        for (const auto& [actor, hp] : {std::pair{&healer, c.own}, std::pair{&first, c.first}, std::pair{&second, c.second}}) {
            // With a maximum of 100 the hit points in the table are percentages. They are set anew
            // for each row, so nothing carries over.
            actor->FixedMaxHp = 100;
            actor->SetCurHp(hp);
        }
        data.opGroups[0]->healOp[0]->requireTargetType = decltype(SkillHealOpData::requireTargetType)(c.type);
        EXPECT_EQ(AIUtil::GetTargetOfSkill(healer, Skill(healer, data, 1)), c.target) << c.own << " " << c.first << " " << c.second;
    }
}

TEST_F(MindTest, RulesFindWhoeverStandsNearestAndDrawNumbers) {
    // Replaces the fixture's loader with one small tree for whatever name is asked for. The
    // fixture's destructor takes it back. The names are stored with a leading $ but read without
    // it.
    BehaviorTree::load = [](const String&) {
        return Json::Parse(R"({"rules": [{"do": [
            {"GetNearestTarget": {"enemy": true, "storeResult": "$foe"}}, {"GetNearestTarget": {"enemy": false, "storeResult": "$friend"}},
            {"BattleRandomInt": {"min": "1", "max": "3", "inclusive": true, "storeResult": "$die"}}, {"Idle": {"minTimeoutSec": "1"}}]}]})");
    };
    // The hero is himself on the red team at distance 0, so the nearest friend must leave him out.
    // The first foe is 4 away and the second 12.
    Character& hero = Fighter(TeamFlagType::Red, {-4, 0, 0});
    const Character& foe = Fighter(TeamFlagType::Blue, {-8, 0, 0});
    const Character& comrade = Fighter(TeamFlagType::Red, {-4, 0, 6});
    Fighter(TeamFlagType::Blue, {8, 0, 0});
    const auto tree = BehaviorTree::Create("trial");
    ASSERT_TRUE(tree);
    std::set<float> drawn;
    for (int pass = 0; pass < 100; ++pass) {
        // The Idle at the end holds the rule for a second, so the tree is restarted to draw again
        // in each pass. With 100 draws from three numbers, missing one of them is next to
        // impossible.
        tree->Restart(hero);
        tree->Tick(hero, 0.02f);
        drawn.insert(tree->Variables().numbers.ValueOf("die"));
    }
    EXPECT_EQ(tree->Variables().targets.ValueOf("foe").target.Get(), &foe);
    EXPECT_EQ(tree->Variables().targets.ValueOf("friend").target.Get(), &comrade);
    EXPECT_EQ(drawn, (std::set<float>{1, 2, 3}));
}

/// Who leads by hand, and a friend beside him, who is returned.
Character& LeadOne(PlainField& field) {
    // In manual mode the leader does nothing by himself but what the player leads him to, and the
    // friend's behaviour is what the tests look at. The tests call this before the field begins.
    Stage::Instance()->Mode().SetAutoBattleMode(AutoBattleModeType::Manual);
    const auto company = ActorGroup::Create(true);
    Character &leader = field.Add(3, TeamFlagType::Red, {0, 0, 0}), &comrade = field.Add(4, TeamFlagType::Red, {0, 0, 1});
    leader.IsControllable = true;
    company->Add(leader, true);
    company->Add(comrade, false);
    // The group is handed over when both are in it and the leader is chosen. Tests reach him again
    // through the friend's group.
    Stage::Instance()->SetControlGroup(company);
    return comrade;
}

TEST(HelpTest, WhatTheLeaderOnlyWatchesHisFriendsFinish) {
    const PlainContent content;
    PlainField field(1);
    LeadOne(field);
    const Character& foe = field.Add(10001, TeamFlagType::Blue, {3.4f, 0, 0}, false);  // beyond the leader's arm, and stays there
    field.Begin();
    const auto pass = [&field](float seconds) {
        // One step of the field stands for one update interval, so the seconds are counted in
        // battle time.
        for (float passed = 0; passed < seconds; passed += BattleManualUpdator::DefaultUpdateInterval) field.Step();
    };
    pass(3.5f);
    EXPECT_EQ(foe.CurHpRatio(), 1) << "a few blows away from falling: he is the player's";
    // The friends let him be for the first 3.5 s and have to have felled him by 13.5 s.
    pass(10);
    EXPECT_TRUE(foe.IsDead()) << "nobody strikes";
}

TEST(HelpTest, WhoStrikesInVainIsHelpedAfterAWhile) {
    const PlainContent content;
    PlainField field(1);
    Character &comrade = LeadOne(field), &foe = field.Add(10001, TeamFlagType::Blue, {1.5f, 0, 0}, false);
    field.Begin();
    float now = 0, helped = 0;
    // Keeps the time of the first blow and ignores later ones. If the friend doesn't strike, it
    // stays 0 and fails the lower bound.
    comrade.Events().Attack.Add([&](IActor&, IActor&, const DamageInfo&) { helped = helped > 0 ? helped : now; });
    // Time is advanced after the step, so a blow is noted with the time at which its step began.
    for (; now < 15; now += BattleManualUpdator::DefaultUpdateInterval) {
        foe.SetCurHp(foe.MaxHp());  // a few blows away from falling, and so he stays
        field.Step();
    }
    EXPECT_GT(helped, 7) << "he is the player's";
    EXPECT_LT(helped, 12);
}

TEST(HelpTest, WhoeverIsToldToTakeTheirOwnDoesSoBesideTheLeader) {
    const PlainContent content;
    PlainField field(1);
    Character &comrade = LeadOne(field), &his = field.Add(10001, TeamFlagType::Blue, {1.5f, 0, 0}, false),
              &other = field.Add(10001, TeamFlagType::Blue, {0, 0, 2.5f}, false);
    field.Begin();
    // The group starts with all on one foe, so a single toggle tells its members to take their
    // own.
    comrade.Group().ToggleAttackType();
    float now = 0, struck = 0;
    // Blows against the leader's foe don't count. The time is taken at the first blow against the
    // other one, who stands 1.5 from the friend.
    comrade.Events().Attack.Add([&](IActor&, IActor& foe, const DamageInfo&) { struck = struck > 0 || &foe != &other ? struck : now; });
    for (; now < 15 && struck == 0; now += BattleManualUpdator::DefaultUpdateInterval) {
        for (Character* foe : {&his, &other}) foe->SetCurHp(foe->MaxHp());  // a few blows away from falling, and so they stay
        field.Step();
    }
    EXPECT_GT(struck, 0);
    // Well before the seven seconds that a friend waits when the leader strikes in vain, so it is
    // the command that sends him.
    EXPECT_LT(struck, 5);
}

TEST(HelpTest, FriendsGoForWhomThePlayerWants) {
    const PlainContent content;
    const auto account = std::make_shared<TeamSchema>();
    account->_id = "companyThatChooses";
    Session::Instance().Init(account);
    GameOptionManager& options = GameOptionManager::Instance();
    PlainField field(1);
    Character& comrade = LeadOne(field);
    ActorGroup& company = comrade.Group();
    // Starts from everyone for himself, so that the options are what makes the friend follow the
    // leader or not.
    company.RemoveGroupAI(ActorGroup::AIType::Attack_Concentrate);
    company.AddGroupAI(ActorGroup::AIType::Attack_Free);
    IActor& leader = *company.ControlActor();
    Character &struck = field.Add(10001, TeamFlagType::Blue, {8.5f, 0, 0}, false),
              &near = field.Add(10001, TeamFlagType::Blue, {0, 0, -1}, false);
    field.Begin();
    // Says whom the friend goes for after the leader has fought one foe and, in the last of 30
    // steps, pointed at another. The leader is held 1.5 from the struck foe, and the friend 1 from
    // the near one and 8.5 from the struck one, so his choice can't come from having moved.
    const auto meant = [&](IActor* pointedAt) {
        comrade.AISystem().ResetTarget(true);
        leader.AISystem().SetLockOnTarget(&struck);
        for (int i = 0; i < 30; ++i) {
            leader.SetPosition({7, 0, 0});
            comrade.SetPosition({0, 0, 0});
            for (Character* foe : {&struck, &near}) foe->SetCurHp(foe->MaxHp());
            // The lock changes just before the last step, too late for the leader to have struck
            // the new one. This separates whom he points at from whom he strikes.
            if (i == 29) leader.AISystem().SetLockOnTarget(pointedAt);
            field.Step();
        }
        const IActor* target = comrade.AISystem().GetTarget(true);
        return target == &struck ? "whom he strikes" : target == &near ? "whoever is near" : "somebody else";
    };
    EXPECT_STREQ(meant(&struck), "whom he strikes");
    EXPECT_STREQ(meant(&near), "whom he strikes") << "he has only pointed at the other one";
    options.SetAiConcentrate(true);
    EXPECT_STREQ(meant(&near), "whoever is near") << "all on one foe";
    // Put back before the next option is tried, so that one option at a time differs from the
    // start.
    options.SetAiConcentrate(false);
    options.SetAiAutoAttack(false);
    EXPECT_STREQ(meant(&struck), "whoever is near") << "only at foes within reach";
    options.SetAiAutoAttack(true);
    // From everyone for himself the first toggle leads to all on one, and the second leads back.
    // The calls build on each other, so their order matters.
    company.ToggleAttackType();
    EXPECT_STREQ(meant(&struck), "whom he strikes") << "all of us on this one";
    company.ToggleAttackType();
    EXPECT_STREQ(meant(&struck), "whoever is near") << "everyone take their own";
}

TEST(PetMindTest, APetKeepsToItsMastersSideAndGoesWithHim) {
    const PlainContent content;
    PlainField field(1);
    Character& master = field.Add(3, TeamFlagType::Red, {0, 0, 0}, false);
    field.Begin();
    // Held by a Ref, which can be asked later whether the pet still exists.
    const Ref<Character> pet = GameCharacterMaker::CreatePet(master, 4);
    ASSERT_TRUE(pet);
    // The master is moved nearly 6 units away at once, so the pet has to walk after him and not
    // just stay where it was made.
    master.SetPosition({5, 0, 3});
    for (int i = 0; i < 600; ++i) field.Step();
    const float apart = MathHelper::Distance2D(pet->Position(), master.Position());
    EXPECT_GT(apart, 0.5f) << "beside him, not in him";
    EXPECT_LT(apart, 2.5f);
    master.DestroyActor(0);
    // The destruction takes effect during a frame. After it the Ref is empty, which shows that the
    // pet went with its master.
    field.Frame(0.1f);
    EXPECT_FALSE(pet);
}

}  // namespace
}  // namespace game
