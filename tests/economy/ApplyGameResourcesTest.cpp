/*
 * Applies lists of costs and rewards to a small team and checks what becomes of its points,
 * heroes, items and levels. The tests build a Set, put the ids and energy that a server would send
 * into a GameResourceApplyParam, and call Apply, which also gathers the achievement steps into one
 * string. The HeroRewarded handler gathers the heroes and cards that were shown into another. The
 * last test moves equipment between bag and hero directly.
 */
#include "account/economy/AccountEvents.h"
#include "account/economy/GameRequestUtil.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/team/TeamCache.h"
#include "data/GameResourceApplyParam.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

using enum GameResourceType;
using GameRequest::GameRequestUtil;
using Set = GameResourceDataSet;

class ApplyTest : public AccountFixture {
protected:
    ApplyTest() {
        AccountEvents::HeroRewarded.Add([this](TeamSchema&, const Ptr<ActorSchema>&, const Ptr<ItemSchema>& card) {
            shown += card ? "card" + std::to_string(card->count) + " " : std::string("hero ");
        });
        team = Team(1, R"({
            "actors": [{"_id":"#11","teamId":"#1","race":1,"grade":2,"level":3}],
            "items": [{"_id":"#51","teamId":"#1","type":25001,"count":3},
                      {"_id":"#52","teamId":"#1","actorId":"#11","type":10,"count":1,"slots":[{"preset":0,"slot":10},{"preset":1,"slot":10}]}]})");
        Session::Instance().Init(team);
    }
    // The event outlives the fixture and its handler holds this, so it has to go here.
    ~ApplyTest() override { AccountEvents::HeroRewarded.Clear(); }
    GameResourceApplyResult Apply(Set& list, const GameResourceApplyParam& param = {}) {
        // Hero 11 goes along with each list and is the one that HeroExp is given to. With the
        // default param no ids come, so a list that brings a new hero or stack is refused. The
        // steps string is not cleared between calls.
        const auto result = GameRequestUtil::ApplyGameResources(AnalyticsActionType::None, list.ToList(), *team, 1000, {Id(11)}, {Id(52)},
                                                                &param, true, true);
        for (const AchievementStep& step : result.achievementSteps)
            steps += std::to_string(int(step.type)) + ":" + std::to_string(step.subject) + ":" + std::to_string(step.value) + " ";
        return result;
    }
    static GameResourceApplyParam NewIds(std::initializer_list<int> actors, std::initializer_list<int> items) {
        GameResourceApplyParam param;
        for (const int id : actors) param.addedActorIds.push_back(Id(id));
        for (const int id : items) param.addedItemIds.push_back(Id(id));
        return param;
    }

    // With these tables a team level takes 100 experience and a hero level 10, and a second hero
    // of a race turns into 20 cards. As a member with an initializer, the data is in place before
    // the constructor's body builds the team.
    const GameData data{
        {"TeamBalanceData",
         R"({"maxLevel":10,"expTableData":{"initialVal":100},"maxEnergyBase":10,"maxEnergyLimit":100,"rechargeEnergyTime":300})"},
        {"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1,"grade":1},"2":{"type":2,"grade":1}},"maxLevelByAwkLevel":[5],
                            "expTableData":{"initialVal":10},"unlockDatas":[{"startGrade":1,"exchangeAmount":20}]})"},
        {"ItemBalanceData", R"({"itemDataMap":{"10":{"kindType":1},"25001":{"kindType":20},"27700":{"kindType":44},
                            "60001":{"kindType":29},"60002":{"kindType":29}}})"}};
    Ptr<TeamSchema> team;
    std::string steps, shown;
};

}  // namespace

TEST_F(ApplyTest, PointsGoUpAndDownAndOnlySpendingCounts) {
    team->gold = 100;
    Apply(Set()
              .AddPointCost(Gold, 500)
              .AddPointReward(Gold, 200)
              .AddPointReward(Honor, 2000000000)
              .AddPointReward(Honor, 2000000000)
              .AddPointReward(Energy, 5));
    // 100 - 500 + 200 is -200: gold goes below zero rather than stop there. Honor stops at
    // INT32_MAX instead of wrapping, and energy stays at 0 because no newEnergy came. The step
    // counts the full 500 spent, not the 300 that are gone in the end.
    EXPECT_EQ(team->gold, -200);
    EXPECT_EQ(team->honor, INT32_MAX);
    EXPECT_EQ(team->energy, 0);
    EXPECT_EQ(steps, "92:0:500 ");
}

TEST_F(ApplyTest, ASecondHeroOfARaceBecomesCards) {
    // Race 2 is new, so its first reward becomes hero 12 and its second 20 cards of 60002. Race 1
    // is owned already, so both its rewards become cards of 60001, 40 in one stack. That takes one
    // hero id and two item ids, and 60001, the later stack, gets the second of them.
    const auto result =
        Apply(Set().AddActorReward(2, 1).AddActorReward(2, 1).AddActorReward(1, 1).AddActorReward(1, 1), NewIds({12}, {61, 62}));
    EXPECT_TRUE(result.isApplied);
    EXPECT_EQ(team->FindActorByRaceType(2)->_id, Id(12));
    EXPECT_EQ(team->FindActorByRaceType(2)->teamId, Id(1));
    EXPECT_EQ(team->actors.size(), 2u);
    EXPECT_EQ(team->FindItemByItemType(60002)->count, 20);
    EXPECT_EQ(team->FindItemByItemType(60001)->count, 40);
    EXPECT_EQ(team->FindItemByItemType(60001)->_id, Id(62));
    // Each reward is shown with its own 20 cards, not with the 40 of the stack.
    EXPECT_EQ(shown, "hero card20 card20 card20 ");
}

TEST_F(ApplyTest, AHeroLentByAStageIsNotOwned) {
    // If this hero counted as owned, the reward would turn into cards and hero 12 would not
    // appear.
    team->AddActor(std::make_shared<ActorSchema>());
    team->actors.back()->_id = Global::CreatePredefinedActorId(0);
    team->actors.back()->race = 2;
    Apply(Set().AddActorReward(2, 1), NewIds({12}, {}));
    EXPECT_TRUE(team->FindActor(Id(12)));
}

TEST_F(ApplyTest, StacksAndEquipmentComeAndGo) {
    const auto sword = std::make_shared<ItemSchema>();
    sword->type = 10;
    sword->count = 1;
    // Emptied, won again and paid: the new stack has an id of its own, and the sword one too though there is one already.
    Apply(Set().MakeMaterialCost(25001, 3).MakeMaterialReward(25001, 5).MakeMaterialCost(25001, 1).MakeItemReward(sword),
          NewIds({}, {61, 62}));
    EXPECT_EQ(team->FindItemByItemType(25001)->_id, Id(61));
    EXPECT_EQ(team->FindItemByItemType(25001)->count, 4);
    EXPECT_EQ(team->FindItemById(Id(62))->type, 10);
    EXPECT_EQ(steps, "32:25001:5 32:10:1 ");

    // What is used up while a hero wears it leaves the hero too.
    Apply(Set().MakeItemCost(Clone(team->FindItemById(Id(52)))));
    // The cost held a clone, so the item is not matched by its pointer. It was worn in presets 0
    // and 1, and both have to let go of it.
    EXPECT_EQ(team->FindItemById(Id(52)), nullptr);
    EXPECT_TRUE(team->FindActor(Id(11))->GetAllPresetEquips().empty());
}

TEST_F(ApplyTest, WhatEventShopsTakeIsKnownAtOnce) {
    TeamCache& cache = *Session::Instance().TeamCache();
    EXPECT_EQ(cache.GetCachedEventShopCostCount(27700), 0);
    Apply(Set().MakeMaterialReward(27700, 8), NewIds({}, {61}));
    EXPECT_EQ(cache.GetCachedEventShopCostCount(27700), 8);
    Apply(Set().MakeMaterialCost(27700, 3));
    EXPECT_EQ(cache.GetCachedEventShopCostCount(27700), 5);
}

TEST_F(ApplyTest, AListThatCantBeFollowedChangesNothing) {
    const auto costume = std::make_shared<GameResourceData>();
    costume->type = int32_t(Costume);
    costume->op = int32_t(GameResourceOpType::Cost);
    GameResourceApplyParam energy;
    energy.newEnergy = 5;
    const auto before = Clone(*team);
    const LogCapture log;
    // Each of the three lists begins with a gold cost that could be paid, and the gold must stay
    // all the same, so nothing may be applied before the whole list is known to work. The first
    // lacks a hero id, the second an item id, and the third has a costume as a cost. The newEnergy
    // that comes with them must not be taken over either.
    EXPECT_FALSE(Apply(Set().AddPointCost(Gold, 5).AddActorReward(2, 1), energy).isApplied);
    EXPECT_FALSE(Apply(Set().AddPointCost(Gold, 5).MakeMaterialReward(27700, 1), energy).isApplied);
    EXPECT_FALSE(Apply(Set().AddPointCost(Gold, 5).Add(costume), energy).isApplied);
    EXPECT_TRUE(Same(*team, *before));
    EXPECT_TRUE(log.Has("1 heroes and 0 items are new, ids came for 0 and 0"));
    EXPECT_EQ(steps, "");
}

TEST_F(ApplyTest, ExperienceRaisesLevelsAndIsShownOnce) {
    team->level = 1;
    const auto result =
        Apply(Set().AddPointReward(TeamExp, 150).AddPointReward(TeamExp, 60).AddPointCost(TeamExp, 5).AddPointReward(HeroExp, 15));
    // 150 lifts level 1 to 2 with 50 over, and 60 more make 110, which is level 3 with 10 over.
    // The cost of 5 takes nothing from this, nor from the 210 that are shown. For the hero, 15
    // make level 4 out of 3 with 5 over. A step comes for each level reached.
    EXPECT_EQ(team->level, 3);
    EXPECT_EQ(team->exp, 10);
    EXPECT_EQ(result.teamExp.oldLevel, 1);
    EXPECT_EQ(result.teamExp.newLevel, 3);
    EXPECT_EQ(result.teamExp.incExp, 210);
    ASSERT_TRUE(result.GetHeroExpResult(Id(11)));
    EXPECT_EQ(result.GetHeroExpResult(Id(11))->newLevel, 4);
    EXPECT_EQ(team->FindActor(Id(11))->exp, 5);
    EXPECT_EQ(steps, "45:0:2 45:0:3 28:1:4 ");
    // At the highest level nothing grows, and the screen still has its numbers.
    team->level = 10;
    const auto atTop = Apply(Set().AddPointReward(TeamExp, 1000));
    EXPECT_EQ(atTop.teamExp.newLevel, 10);
    EXPECT_EQ(atTop.teamExp.incExp, 1000);
}

TEST_F(ApplyTest, EnergyFollowsTheServerAlone) {
    GameResourceApplyParam param;
    param.newEnergy = 7;
    param.newLastEnergyTime = 99;
    param.usedEnergy = 3;
    Apply(Set().AddPointCost(Energy, 3), param);
    // Energy is set to newEnergy and not lowered by the cost. The second list brings no newEnergy,
    // so the 7 stays although 3 more are to be paid.
    EXPECT_EQ(team->energy, 7);
    EXPECT_EQ(team->lastEnergyTime, 99);
    EXPECT_EQ(steps, "91:0:3 ");
    Apply(Set().AddPointCost(Energy, 3));
    EXPECT_EQ(team->energy, 7);
}

TEST_F(ApplyTest, PlayingWithoutAServerMakesTheIdsThatAreNeeded) {
    Set list;
    list.AddActorReward(2, 1).AddActorReward(2, 1).MakeMaterialReward(25001, 1).MakeMaterialReward(27700, 1).AddPointCost(Energy, 2);
    team->level = 1;
    team->energy = 5;
    const auto param = GameRequestUtil::MakeMockApplyParam(list.ToList());
    // The second hero of race 2 becomes cards, whose new stack needs one item id, and 27700 needs
    // the other. 25001 joins the stack of 3 that is there. The param is made before Apply because
    // it depends on what the team owns at that moment.
    EXPECT_EQ(param.addedActorIds.size(), 1u);
    EXPECT_EQ(param.addedItemIds.size(), 2u);
    EXPECT_EQ(param.usedEnergy, 2);
    EXPECT_TRUE(Apply(list, param).isApplied);
    EXPECT_EQ(team->energy, param.newEnergy);
}

TEST_F(ApplyTest, AnItemLeavesTheBagOnceAndComesBackOnce) {
    const auto actor = team->FindActor(Id(11));
    Apply(Set().MakeMaterialReward(10, 1), NewIds({}, {61}));
    const auto sword = team->FindItemById(Id(61));
    EXPECT_FALSE(ActorSchemaUtil::SetEquipItemToActor(*actor, 10, sword, team.get(), 0));  // taken
    EXPECT_FALSE(ActorSchemaUtil::SetEquipItemToActor(*actor, 10, sword, team.get(), 3));
    const auto old = actor->GetEquipItemById(Id(52), 0);
    EXPECT_TRUE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *old, team.get(), 0));
    // The item is still worn in preset 1. It goes back to the bag when the last preset lets go of
    // it, and a further removal fails.
    EXPECT_TRUE(old->IsEquipped());
    EXPECT_TRUE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *old, team.get(), 1));
    EXPECT_FALSE(old->IsEquipped());
    EXPECT_FALSE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *old, team.get(), 1));

    // This counts pointers to the same item, so one that was put back twice would give 2.
    const auto inBag = [&](const Ptr<ItemSchema>& item) { return std::count(team->items.begin(), team->items.end(), item); };
    EXPECT_EQ(inBag(old), 1);
    EXPECT_TRUE(ActorSchemaUtil::SetEquipItemToActor(*actor, 10, sword, team.get(), 0));
    // The first call has taken the sword out of the bag already, so a second preset has to accept
    // an item that is no longer in there.
    EXPECT_TRUE(ActorSchemaUtil::SetEquipItemToActor(*actor, 10, sword, team.get(), 2));
    EXPECT_EQ(inBag(sword), 0);
    // Another item stands in the slot by way of preset 0: it stays.
    EXPECT_FALSE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *old, team.get(), 0));
    EXPECT_TRUE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *sword, team.get(), 0));
    EXPECT_EQ(inBag(sword), 0);
    EXPECT_TRUE(ActorSchemaUtil::RemoveEquipItemFromActor(*actor, *sword, team.get(), 2));
    EXPECT_EQ(inBag(sword), 1);
}

}  // namespace game
