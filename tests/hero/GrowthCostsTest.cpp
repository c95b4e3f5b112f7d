/*
 * Checks how many refining steps and skill levels a team can pay for at once, and how the costs of
 * several skill levels add up. The fixture holds the cost rows as small JSON tables, and every
 * case gets a team of its own with chosen gold and cards, so no case depends on another.
 */
#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

class GrowthCosts : public AccountFixture {
protected:
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"grade":1,"actorSkillList":[{"skillType":70,"level":1}]}},
            "enchantDatas":[{"maxEnchantLevel":5,"increaseExp":10,"reqCardNum":2,"expTable":{"initialVal":10,"pts":[{"level":9}]},
                             "costs":[{"type":101,"op":1,"point":100}]}]})"},
                        {"SkillBalanceData", R"({"skillDataMap":{"70":{"type":70,"skillId":1,"maxLevel":9}},
            "actorSkillLevelupCostDatas":[{},{"reqActorCardNum":1,"costs":[{"type":101,"op":1,"point":100}]},
                {"reqActorCardNum":2,"costs":[{"type":101,"op":1,"point":100}]},{"reqActorCardNum":3}]})"},
                        {"ItemBalanceData", R"({"itemDataMap":{"60003":{"kindType":29}}})"}};

    // The count of the one item stack is the number of hero cards, so the 1 in the JSON is
    // overwritten here.
    static Ptr<TeamSchema> With(int32_t gold, int32_t cards) {
        const auto team = Team(1, R"({"actors":[{"_id":"#11","teamId":"#1","race":3,"grade":1,"level":20}],
                                      "items":[{"_id":"#51","teamId":"#1","type":60003,"count":1}]})");
        team->gold = gold;
        team->items[0]->count = cards;
        return team;
    }
};

}  // namespace

TEST_F(GrowthCosts, StepsCountWhileAllOfThemTogetherCanBePaid) {
    // With 250 gold, two refinings cost 200 and a third would need 300, while three skill levels
    // cost 100 + 100 + 0. With 3 cards, one refining takes 2 and a second would need 4, while two
    // levels take 1 + 2.
    const struct {
        int32_t gold, cards, enchants, levels;
    } cases[] = {{0, 99, 0, 0}, {250, 99, 2, 3}, {250, 3, 1, 2}, {9999, 99, 4, 3}, {9999, 0, 0, 0}};
    for (const auto& c : cases) {
        const auto team = With(c.gold, c.cards);
        const ActorSchema& hero = *team->actors[0];
        EXPECT_EQ(ActorRows().CalcEnchantTimesByCosts(hero, *team, 0), c.enchants) << c.gold << " " << c.cards;
        // No row says what the fourth level costs.
        EXPECT_EQ(SkillRows().GetMaxSkillLevelUpCount(*team, hero, 70, 0), c.levels) << c.gold << " " << c.cards;
    }
    // Skill type 71 has no row, which counts as no level to gain.
    EXPECT_EQ(SkillRows().GetMaxSkillLevelUpCount(*With(1, 1), ActorSchema(), 71, 0), 0);
}

TEST_F(GrowthCosts, SeveralLevelsAreOneCost) {
    const SkillBalanceData& skills = SkillRows();
    // The rows ask for 1 + 2 + 3 = 6 cards, and their two costs of type 101 fold into one entry of
    // 100 + 100 points.
    const auto cost = skills.MakeMergedActorSkillLevelUpCostData(1, 3);
    EXPECT_EQ(cost->reqActorCardNum, 6);
    ASSERT_EQ(cost->costs.size(), 1u);
    EXPECT_EQ(cost->costs[0]->point, 200);
    // The result is a null pointer here, so a caller has to test it before reading it.
    EXPECT_FALSE(skills.MakeMergedActorSkillLevelUpCostData(3, 2));
}

}  // namespace game
