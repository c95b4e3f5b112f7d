#include "battle/skill/Projectile.h"

#include "battle/actor/ModelData.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

struct OneSkill : ISkillSystem {
    void Init(IActor& actor) override { skill = std::make_unique<Skill>(actor, data, 1); }
    Skill* GetBindingSkill(AnimationStateType) const override { return skill.get(); }
    SkillData data;
    std::unique_ptr<Skill> skill;
};

class ProjectileTest : public GameFixture {
protected:
    Fighter& Stand(TeamFlagType team, Vec3 place) {
        GameObject& object = app.GetWorld().Create("Fighter");
        object.SetLayer(LayerActor);
        object.SetPosition(place);
        Fighter& fighter = object.Add<Fighter>();
        fighter.TeamFlag = team;
        fighter.ModelData().SetupColliders();
        return fighter;
    }
};

TEST_F(ProjectileTest, MeetsTheFirstOnItsWayHoweverLongAStepIs) {
    Fighter& archer = Stand(TeamFlagType::Red, {});
    archer.AddSystem<OneSkill>();
    Stand(TeamFlagType::Red, {0, 0, 2});  // a friend is passed by
    Fighter &near = Stand(TeamFlagType::Blue, {0, 0, 6}), &far = Stand(TeamFlagType::Blue, {0, 0, 9});
    GameObject& wall = app.GetWorld().Create("Wall");
    wall.SetLayer(LayerWall);
    wall.Add<Collider>().Set({}, {8, 4, 1}, 0);
    wall.SetPosition({0, 2, 30});

    ActionArg::FireProjectile arg;
    arg.speed = 100;
    arg.maxDist = 20;
    const auto fly = [&] {
        Projectile::Fire(archer, arg);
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
    wall.SetPosition({0, 2, 4});
    EXPECT_NEAR(fly(), 3.5f, 0.02f) << "a wall";
}

}  // namespace
}  // namespace game
