/*
 * Checks who leads a group as its members fall, rise, leave or may not be steered, and how a
 * second group follows the first one's leader. The group hears of deaths from its members, so the
 * tests let fighters die and then ask who leads.
 */
#include "battle/rules/actor/ActorGroup.h"

#include "engine/object/World.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class ActorGroupTest : public GameFixture {
protected:
    // Whether he may be steered is settled before he joins, since joining may already make him the
    // leader.
    Fighter& Join(bool leads, bool controllable = true) {
        Fighter& fighter = app.GetWorld().Create("Fighter").Add<Fighter>();
        fighter.IsControllable = controllable;
        group->Add(fighter, leads);
        return fighter;
    }
    std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
};

TEST_F(ActorGroupTest, TheNextWhoLivesLeadsWhenTheLeaderFalls) {
    Fighter &first = Join(false), &second = Join(true), &third = Join(false);
    third.Dead(nullptr);
    EXPECT_EQ(group->ControlActor(), &second);
    second.Dead(nullptr);
    // After second comes third, who is dead, so the search goes round to the start of the list and
    // finds first.
    EXPECT_EQ(group->ControlActor(), &first);  // past the one who lies there
    first.Dead(nullptr);
    EXPECT_EQ(group->ControlActor(), nullptr);
    EXPECT_EQ(group->LiveActorCount(), 0);
    // With nobody alive the place is empty, and the first to rise again takes it.
    third.Revive(1);
    EXPECT_EQ(group->ControlActor(), &third);
}

TEST_F(ActorGroupTest, OnlyMembersWhoMayBeSteeredLead) {
    // The guest belongs to the group but may not be steered; the stranger below may be steered but
    // doesn't belong. Either lack is enough for a refusal, and the leader stays.
    Fighter &leader = Join(true), &guest = Join(false, false);
    EXPECT_FALSE(group->ChangeControlActor(&guest));
    EXPECT_EQ(group->ControlActor(), &leader);
    Fighter& stranger = app.GetWorld().Create("Stranger").Add<Fighter>();
    stranger.IsControllable = true;
    EXPECT_FALSE(group->ChangeControlActor(&stranger));
    EXPECT_EQ(group->ControlActor(), &leader);
}

TEST_F(ActorGroupTest, AlliesFollowWhoeverLeadsTheOthersWhileHeLives) {
    Fighter& leader = Join(true);
    const auto allies = ActorGroup::Create(false);
    Fighter& hired = app.GetWorld().Create("Hired").Add<Fighter>();
    allies->Add(hired, false);
    allies->Join(*group);
    EXPECT_EQ(allies->ControlActor(), &leader);
    EXPECT_EQ(allies->Anchor(), &leader);
    EXPECT_EQ(group->HearingCount(), 2);
    EXPECT_TRUE(allies->IsKeptBy(hired));
    allies->UpdateByTime();
    EXPECT_NE(allies->GetFormationIdxOfActor(leader), allies->GetFormationIdxOfActor(hired)) << "they form up around him";
    leader.Dead(nullptr);
    EXPECT_EQ(allies->ControlActor(), nullptr);
    // Without a living leader to follow, the allies steer nobody, but they still have one of their
    // own to gather around.
    EXPECT_EQ(allies->Anchor(), &hired);
}

TEST_F(ActorGroupTest, WhoeverLeavesIsHeardNoMore) {
    Fighter &leader = Join(true), &other = Join(false);
    int deaths = 0;
    group->ActorDied.Add([&](IActor&) { ++deaths; });
    group->Remove(leader);
    EXPECT_EQ(group->ControlActor(), &other);
    // He dies after he has left, so the group must no longer be listening to him.
    leader.Dead(nullptr);
    EXPECT_EQ(deaths, 0);
    other.Dead(nullptr);
    EXPECT_EQ(deaths, 1);
}

}  // namespace
}  // namespace game
