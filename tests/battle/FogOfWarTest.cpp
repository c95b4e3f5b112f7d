/*
 * Builds small scenes of fighters, walls and bushes in the world of the fixture and asks what the
 * red team can see of them. Stand and Put place things, and the answer is read from the visibility
 * manager, from the unit of a fighter or from the darkness of the fog. A projector has to exist
 * before anything is hidden: the first test begins by showing that even the farthest fighter is
 * visible without one. The first two tests run frames between a change and the next question,
 * while the last one refreshes by hand.
 */
#include "battle/rules/fog/FogOfWar.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/skill/ConditionSystem.h"
#include "battle/rules/stage/Stage.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "tests/battle/Fighter.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game::FogOfWar {
namespace {

class FogOfWarTest : public GameFixture {
protected:
    Fighter& Stand(TeamFlagType team, Vec3 place) {
        GameObject& object = app.GetWorld().Create("Fighter");
        object.SetLayer(LayerActor);
        object.SetPosition(place);
        Fighter& fighter = object.Add<Fighter>();
        fighter.TeamFlag = team;
        fighter.ModelData().SetupColliders();
        Vision::Attach(object, team);
        return fighter;
    }
    void Put(int layer, Vec3 place, Vec3 size) {
        GameObject& object = app.GetWorld().Create("Thing");
        object.SetLayer(layer);
        object.SetPosition(place);
        object.Add<Collider>().Set({}, size, 0);
    }
    bool Sees(const Fighter& other) { return VisibleManager::IsVisible(TeamFlagType::Red, other); }
};

TEST_F(FogOfWarTest, OneSeesAsFarAsTheRadiusAndNotThroughWalls) {
    Stand(TeamFlagType::Red, {});
    // The red fighter stands at the origin, so near is 4 away and far 9. Those beside him, covered
    // and fenced, are also about 4 away: distance alone cannot hide them.
    const Fighter &near = Stand(TeamFlagType::Blue, {0, 0, 4}), &far = Stand(TeamFlagType::Blue, {0, 0, 9}),
                  &covered = Stand(TeamFlagType::Blue, {4, 0, 0}), &fenced = Stand(TeamFlagType::Blue, {-4, 0, 0.1f});
    // Both obstacles have the same size and stand half way to their fighter, so the layer is what
    // makes the difference.
    Put(LayerWall, {2, 0, 0}, {0.5f, 4, 2});
    Put(LayerProp, {-2, 0, 0}, {0.5f, 4, 2});
    Frames(1);
    EXPECT_TRUE(Sees(far)) << "without fog";

    const FogProjector& fog = FogProjector::CreateProjector();
    VisibleManager::Instance().VisibleTeamFlag = TeamFlagType::Red;
    Frames(6);
    EXPECT_TRUE(Sees(near));
    EXPECT_FALSE(Sees(far));
    EXPECT_FALSE(Sees(covered));
    EXPECT_TRUE(Sees(fenced)) << "only walls and the background hide";
    // The verdict has to reach the unit of the hidden object too, not just the answer of the
    // manager.
    EXPECT_FALSE(far.Object().Get<Unit>()->IsVisible());

    // The darkness must agree with the rule: 3 is nearer than the fighter who is seen at 4, 9 is
    // where the unseen one stands, and 4.2 lies beyond the wall at x = 2.
    EXPECT_LT(fog.DarknessAt({0, 0, 3}), 0.1f);
    EXPECT_GT(fog.DarknessAt({0, 0, 9}), 0.9f);
    EXPECT_GT(fog.DarknessAt({4.2f, 0, 0}), 0.9f) << "behind the wall";
}

TEST_F(FogOfWarTest, ABushHidesFromThoseWhoHaveNobodyInIt) {
    FogProjector::CreateProjector();
    Fighter& friendly = Stand(TeamFlagType::Red, {});
    // At 4 he would be visible in the open, as the test before shows, so it is the bush that hides
    // him.
    const Fighter& hidden = Stand(TeamFlagType::Blue, {0, 0, 4});
    GameObject& bush = app.GetWorld().Create("Bush");
    bush.SetPosition({0, 0, 4});
    bush.Add<Collider>().Set({}, {3, 4, 3}, 0);
    bush.Add<Bush>();
    Frames(2);
    EXPECT_FALSE(Sees(hidden));
    // This is 0.8 and 0.5 off the middle of the bush and so inside its 3 by 3, while the origin
    // was 4 away from it.
    friendly.Object().SetPosition({0.8f, 0, 3.5f});
    Frames(2);
    EXPECT_TRUE(Sees(hidden));
    // Everybody stands again as at the first question, which now gets the opposite answer because
    // the bush is gone.
    bush.Destroy();
    friendly.Object().SetPosition({});
    Frames(2);
    EXPECT_TRUE(Sees(hidden));
}

TEST_F(FogOfWarTest, WhoHidesHimselfOrHasLeftTheStageIsGoneWhereverHeStands) {
    const GameData data{{"BattleBalanceData", R"({"minCCKeepTime": 1})"}};
    // Both blues stand about 3.2 from the leader with nothing between, so whatever hides them
    // below is their own doing: a condition for one, Hide for the other.
    Fighter &leader = Stand(TeamFlagType::Red, {}), &thief = Stand(TeamFlagType::Blue, {1, 0, 3}),
            &guest = Stand(TeamFlagType::Blue, {-1, 0, 3});
    thief.AddSystem<ConditionSystem>();
    const auto team = ActorGroup::Create(false);
    team->Add(leader, true);
    Stage& stage = app.GetWorld().Create("Stage").Add<Stage>();
    stage.SetControlGroup(team);
    FogProjector::CreateProjector();
    VisibleManager::Instance().VisibleTeamFlag = TeamFlagType::Red;
    // Refreshes first, since no frame runs between a change and the question about it.
    const auto isShown = [](const Fighter& fighter) {
        VisibleManager::Refresh();
        return fighter.Object().Get<Unit>()->IsVisible();
    };
    EXPECT_TRUE(isShown(thief));
    EXPECT_TRUE(isShown(guest));
    thief.ConditionSystem().Add(ActorConditionType::Stealth, &thief, 1, ConditionKeepType::OnTime, 2000, -1);
    guest.Hide();
    EXPECT_FALSE(isShown(thief));
    EXPECT_FALSE(isShown(guest));
    thief.ConditionSystem().Remove(ActorConditionType::Stealth, nullptr, -1);
    guest.Show();
    EXPECT_TRUE(isShown(thief));
    EXPECT_TRUE(isShown(guest));
    app.GetWorld().Destroy(stage.Object());
}

}  // namespace
}  // namespace game::FogOfWar
