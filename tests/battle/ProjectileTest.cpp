/*
 * Shoots projectiles in a small world and checks where they end and whom they reach. Fighters and
 * walls are placed along the z axis, a FireProjectile action is filled in, and the shot is moved
 * by calling UpdateByTime directly, without frames of the world. Where it ended is read from its
 * position; whom it reached is read from the skill, which remembers the actors by group. Shots
 * that are over stay until the world is swept, so a test that looks for a new one sweeps first
 * where it matters.
 */
#include "battle/rules/skill/Projectile.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/skill/ShotCmds.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// Answers every question for a skill with the same one, whatever state or id is asked for. The
// data is declared before the skill, so it is built first and destroyed last.
struct OneSkill : ISkillSystem {
    void Init(IActor& actor) override { skill = std::make_unique<Skill>(actor, data, 1); }
    Skill* GetBindingSkill(AnimationStateType) const override { return skill.get(); }
    Skill* FindSkill(int32_t) const override { return skill.get(); }
    SkillData data;
    std::unique_ptr<Skill> skill;
};

class ProjectileTest : public GameFixture {
protected:
    // Layer and place are set before the colliders are made, and the fighter is entered with the
    // ActorManager, so that shots can find him as a body and as an actor.
    Fighter& Stand(TeamFlagType team, Vec3 place) {
        GameObject& object = app.GetWorld().Create("Fighter");
        object.SetLayer(LayerActor);
        object.SetPosition(place);
        Fighter& fighter = object.Add<Fighter>();
        fighter.TeamFlag = team;
        fighter.ModelData().SetupColliders();
        ActorManager::Instance().Add(fighter);
        return fighter;
    }
};

// Bodies reach half a unit towards the archer: the enemy at 6 stops the shot at 5.5, the one at 9
// at 8.5. With nobody left it ends at its greatest distance of 20, though the step would carry it
// 100.
TEST_F(ProjectileTest, MeetsTheFirstOnItsWayHoweverLongAStepIs) {
    Fighter& archer = Stand(TeamFlagType::Red, {});
    archer.AddSystem<OneSkill>();
    Stand(TeamFlagType::Red, {0, 0, 2});  // a friend is passed by
    Fighter &near = Stand(TeamFlagType::Blue, {0, 0, 6}), &far = Stand(TeamFlagType::Blue, {0, 0, 9});
    GameObject& wall = app.GetWorld().Create("Wall");
    wall.SetLayer(LayerWall);
    // Eight wide, four high and one deep. At height 2 it stands on the ground, and its front is
    // half a unit before its place. At z 30 it is out of reach.
    wall.Add<Collider>().Set({}, {8, 4, 1}, 0);
    wall.SetPosition({0, 2, 30});

    ActionArg::FireProjectile arg;
    arg.speed = 100;
    arg.maxDist = 20;
    arg.colliderSize = {0.6f, 0, 0};
    const auto fly = [&] {
        archer.Exec(&FireProjectileCmd::Create(archer, arg));
        Projectile* arrow = app.GetWorld().Find<Projectile>();
        arrow->UpdateByTime(1);  // 100 units in one step
        EXPECT_TRUE(arrow->Object().IsDying());
        return arrow->Object().Position().z;
    };
    EXPECT_NEAR(fly(), 5.5f, 0.02f) << "the nearer enemy's body";
    near.Dead(nullptr);
    EXPECT_NEAR(fly(), 8.5f, 0.02f);
    far.Dead(nullptr);
    EXPECT_NEAR(fly(), 20, 0.02f) << "nobody left";
    // The wall's side is now at x 0.2, closer than half the collider's width of 0.6, and still the
    // shot goes by.
    wall.SetPosition({4.2f, 2, 4});
    EXPECT_NEAR(fly(), 20, 0.02f) << "along a wall";
    wall.SetPosition({0, 2, 4});
    EXPECT_NEAR(fly(), 3.5f, 0.02f) << "a wall";
    arg.localOffset = {0, 1, 0.5f};
    // The wall reaches from 0.4 to 1.4 and the shot starts at 0.5, already inside it, so it must
    // stop where it begins.
    wall.SetPosition({0, 2, 0.9f});
    EXPECT_NEAR(fly(), 0.5f, 0.02f) << "a wall at his breast";
}

TEST_F(ProjectileTest, GoesThroughBouncesAndComesBackAsItsActionSays) {
    Fighter& archer = Stand(TeamFlagType::Red, {});
    OneSkill& skills = archer.AddSystem<OneSkill>();
    Fighter &first = Stand(TeamFlagType::Blue, {0, 0, 4}), &second = Stand(TeamFlagType::Blue, {0, 0, 7});
    skills.data.opGroups.push_back(std::make_shared<SkillOpDataGroup>());
    // Whom a shot has reached, by what the skill remembers of this group.
    constexpr int32_t Group = 1;
    // Use makes the skill forget whom earlier shots reached; without it the checks below would see
    // old hits. The Ref is tested in each round because the shot may be gone before the time is
    // up.
    const auto fly = [&](const ActionArg::FireProjectile& arg, float seconds) {
        skills.skill->Use();
        archer.Exec(&FireProjectileCmd::Create(archer, arg));
        const Ref<Projectile> shot = app.GetWorld().Find<Projectile>();
        for (float passed = 0; passed < seconds && shot && !shot->Object().IsDying(); passed += 0.02f) shot->UpdateByTime(0.02f);
        return shot;
    };
    const auto reached = [&](const IActor& actor) { return skills.skill->ContainsAppliedActor(Group, actor); };

    ActionArg::FireProjectile arg;
    arg.speed = 10;
    arg.maxDist = 10;
    arg.applyGroupId = Group;
    arg.hitInfos.push_back({});
    fly(arg, 2);
    EXPECT_TRUE(reached(first));
    EXPECT_FALSE(reached(second));

    ActionArg::FireProjectile close = arg;
    close.type = ActionArg::FireProjectile::Kind::Targeting;
    // It begins at z 4, where the first enemy stands, so there is no way to travel before the hit.
    close.localOffset = {0, 1, 4};
    const ActionTarget him{ActionTargetType::Actor, &first, {}};
    skills.skill->Use();
    Projectile::Fire(archer, close, &him, nullptr);
    app.GetWorld().Find<Projectile>()->UpdateByTime(0.02f);
    EXPECT_TRUE(reached(first)) << "he stands where it begins";
    // Clears the finished shot away, so that the next Find meets the new one.
    app.GetWorld().Sweep();

    ActionArg::FireProjectile through = arg;
    through.penetrate.enabed = true;
    through.penetrate.applyGroupId = Group;
    through.penetrate.hitInfos.push_back({});
    EXPECT_NEAR(fly(through, 2)->Object().Position().z, 10, 0.1f);
    EXPECT_TRUE(reached(first) && reached(second));

    ActionArg::FireProjectile back = through;
    back.postArriveType = ActionArg::FireProjectile::PostArrive::Return;
    back.returnInfo.type = ActionArg::FireProjectile::ReturnTo::Shooter;
    back.returnInfo.delay = 0.5f;
    // Ten units at speed 10 take one second and the wait lasts half a second more, so at 1.3
    // seconds it is still waiting at the far end.
    const Ref<Projectile> waits = fly(back, 1.3f);
    EXPECT_TRUE(waits->IsWaitingForReturn());
    EXPECT_NEAR(waits->Object().Position().z, 10, 0.1f);
    for (int i = 0; i < 100 && !waits->Object().IsDying(); ++i) waits->UpdateByTime(0.02f);
    EXPECT_LT(waits->Object().Position().z, 0.1f);
    waits->Object().Destroy();
    app.GetWorld().Sweep();

    ActionArg::FireProjectile bursts = arg;
    bursts.type = ActionArg::FireProjectile::Kind::TargetingPosition;
    // It arrives after 0.4 seconds and waits until 0.9. The look at 0.6 falls into the wait, and
    // the 20 steps after it lead to about 1.0.
    bursts.maxDist = 4;
    bursts.postArriveType = ActionArg::FireProjectile::PostArrive::Return;
    bursts.returnInfo.type = ActionArg::FireProjectile::ReturnTo::Disappear;
    bursts.returnInfo.delay = 0.5f;
    bursts.hitInfos.front().hitAreas.push_back({.type = HitAreaType::Circle, .value = 1});
    // What the end of a shot reaches is remembered under a group of its own, the group plus a
    // hundred times the shot's id: with a LastId of 6 the next shot has 7, giving 701. It must be
    // reckoned before the shot is fired.
    const int32_t ofItsEnd = Group + (app.GetWorld().Service<ProjectileManager>().LastId + 1) * 100;
    const Ref<Projectile> lamp = fly(bursts, 0.6f);
    EXPECT_TRUE(lamp->IsWaitingForReturn());
    EXPECT_FALSE(skills.skill->ContainsAppliedActor(ofItsEnd, first));
    for (int i = 0; i < 20 && !lamp->Object().IsDying(); ++i) lamp->UpdateByTime(0.02f);
    EXPECT_TRUE(lamp->Object().IsDying());
    EXPECT_TRUE(skills.skill->ContainsAppliedActor(ofItsEnd, first)) << "when it has waited, not before";
    app.GetWorld().Sweep();

    ActionArg::FireProjectile bounces = arg;
    bounces.postArriveType = ActionArg::FireProjectile::PostArrive::Bounce;
    // Beyond the first at 4 and just short of the second at 7; without the bounce it would have
    // ended at the first.
    EXPECT_NEAR(fly(bounces, 2)->Object().Position().z, 6, 0.05f) << "on to the second";

    ActionArg::FireProjectile springs = arg;
    springs.colliderSize = {0.6f, 0, 0.6f};
    springs.ricochet = {.enabled = true, .maxHitNo = 2, .maxProjectileNo = 1, .splitNo = 1};
    fly(springs, 2);
    app.GetWorld().Sweep();
    EXPECT_FALSE(reached(second));
    // The first shot has been swept away, so the one found here is the one that sprang from it.
    const Ref<Projectile> other = app.GetWorld().Find<Projectile>();
    for (int i = 0; i < 100 && other && !other->Object().IsDying(); ++i) other->UpdateByTime(0.02f);
    EXPECT_TRUE(reached(second)) << "not the first again, from whom it sprang off";
}

// The flight lasts one second. Half way it is at z 5 and at its full height of 3, and at the end
// it is on the ground again.
TEST_F(ProjectileTest, ThrownThingsRiseAndLand) {
    Fighter& thrower = Stand(TeamFlagType::Red, {});
    thrower.AddSystem<OneSkill>();
    ActionArg::FireProjectile arg;
    arg.speed = arg.maxDist = 10;
    arg.movementType = ActionArg::FireProjectile::Path::Parabola;
    arg.parabolaHeight = 3;
    thrower.Exec(&FireProjectileCmd::Create(thrower, arg));
    const Ref<Projectile> keg = app.GetWorld().Find<Projectile>();
    keg->UpdateByTime(0.5f);
    EXPECT_NEAR(keg->Object().Position().y, 3, 0.01f);
    EXPECT_NEAR(keg->Object().Position().z, 5, 0.01f);
    keg->UpdateByTime(0.5f);
    EXPECT_NEAR(keg->Object().Position().y, 0, 0.01f);
    EXPECT_TRUE(keg->Object().IsDying());
}

}  // namespace
}  // namespace game
