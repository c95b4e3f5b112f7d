/*
 * Checks the rules for heroes and teams against small tables with numbers that can be worked out
 * by hand. Race relations need no registered data and use races built in place. The HeroRules
 * fixture registers actor and skill tables together, because races refer to skills and growth
 * depends on both. The team rules work on a single table read from JSON and get the time passed
 * in, so no clock is involved.
 */
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RewardRecords.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

// Fills in just what the relation rules read; everything else keeps its default.
RaceData Race(int32_t type, int32_t tag, ActorPositionType position = ActorPositionType::None) {
    RaceData race;
    race.type = type;
    race.tag = tag;
    race.positionType = int32_t(position);
    return race;
}

}  // namespace

TEST(RaceRules, ElementsAndPositionsBeatEachOther) {
    // Joins any number of tags into one mask.
    const auto tags = [](auto... tags) { return (int32_t(tags) | ...); };
    using enum RaceTag;
    const RaceData water = Race(3, tags(Water, Male));
    EXPECT_STREQ(water.GetRaceTagRelationState(tags(Fire)), "strong");
    EXPECT_STREQ(water.GetRaceTagRelationState(tags(Wind)), "weak");
    // The other side may carry several elements. Beating one of them and losing to another gives
    // "conflict", as does a pair like Dark and Light where the single element already cuts both
    // ways.
    EXPECT_STREQ(water.GetRaceTagRelationState(tags(Fire, Wind)), "conflict");
    EXPECT_STREQ(water.GetRaceTagRelationState(tags(Earth)), "");
    EXPECT_STREQ(Race(3, tags(Dark)).GetRaceTagRelationState(tags(Light)), "conflict");
    // -1 has all bits set, yet a race without an element of its own stands in no relation to
    // anything.
    EXPECT_STREQ(Race(3, tags(Male)).GetRaceTagRelationState(-1), "");
    // Three tags go in and two values come out, since Male is no element.
    EXPECT_EQ(RaceTagUtil::GetAttrTagList(tags(Water, Dark, Male)), (List<int32_t>{32, 512}));

    using P = ActorPositionType;
    struct {
        P own, other;
        // 1 when own beats other, -1 when it loses, 0 otherwise. The rows form a ring: PureTanker,
        // OffensiveTanker, AttackSupport, PureSuport, MeleeAttacker, RangedAttacker and back to
        // PureTanker. The relation uses the position as given: HybridAttacker gets 0 against
        // PureTanker, though it is adjusted to RangedAttacker elsewhere.
        int32_t relation;
    } cases[] = {{P::PureTanker, P::OffensiveTanker, 1}, {P::PureTanker, P::RangedAttacker, -1}, {P::OffensiveTanker, P::AttackSupport, 1},
                 {P::AttackSupport, P::PureSuport, 1},   {P::PureSuport, P::MeleeAttacker, 1},   {P::MeleeAttacker, P::RangedAttacker, 1},
                 {P::MeleeAttacker, P::PureSuport, -1},  {P::PureTanker, P::PureTanker, 0},      {P::HybridAttacker, P::PureTanker, 0}};
    for (const auto& c : cases) EXPECT_EQ(Race(1, 0, c.own).GetPositionRelation(int32_t(c.other)), c.relation);
    EXPECT_EQ(Race(1, 0, P::HybridAttacker).GetAdjustedPositionType(), int32_t(P::RangedAttacker));
    // The costume stands in the millions above the race: 5 x 1,000,000 + 1234.
    EXPECT_EQ(RaceTypeUtil::BuildRaceAndCostumeType(1234, 5), 5001234);
    EXPECT_EQ(RaceTypeUtil::SplitRaceAndCostumeType(5001234).costumeType, 5);
    EXPECT_EQ(RaceTypeUtil::GetCostumeType(-5), 0);
}

// Race 3 is the complete hero; 5 and 1001 are there to be left out or found by special rules.
// Skill 99 is listed by race 3 but has no row of its own.
class HeroRules : public testing::Test {
protected:
    const GameData data{{"ActorBalanceData", R"({"raceDataMap": {
            "3": {"type":3,"modelName":"Mira","bornStmWeight":20,"actorSkillList":[{"skillType":70,"level":2},{"skillType":99,"level":1}],
                "attrDatas":[{"attrType":1,"bornAbilityIncValueByLevel":1},{"attrType":2,"refSkillType":71,"bornAbilityIncValueByLevel":100}],
                "costumeDatas":[{"costumeType":1,"materialNameSuffix":"red"}]},
            "5": {"type":5,"tag":1073741824}, "1001": {"type":1001,"modelName":"x","overrideModelName":"mira"}},
            "baseValPerGrade":[10,20],"incAbilPerAwakeningLevel":[0.5],"incAbilPerEnchantLevel":[0.1],"incValPerLevel":2,"maxLevelByAwkLevel":[40,50],
            "enchantDatas":[{"maxEnchantLevel":3,"increaseExp":10,"expTable":{"initialVal":10,"pts":[{"level":9,"weight":5}]}}],
            "hpRatioToFallbackByAggression":[{"x":1,"y":30}]})"},
                        {"SkillBalanceData", R"({"skillDataMap": {"70":{"type":70,"skillId":1},"71":{"type":71,"skillId":1,"tag":16777216}},
            "actorSkillLevelupCostDatas":[{},{"reqActorCardNum":3}],
            "awkSkillCategoryDatas":[{"type":1,"skillTypes":[71,1]},{"type":2,"skillTypes":[71,70]}]})"}};
    // These refer into the registered tables, so they must stay declared after data, which
    // registers them first and outlives them.
    const ActorBalanceData& actors = ActorRows();
    const SkillBalanceData& skills = SkillRows();
};

TEST_F(HeroRules, RacesAndTheirSkills) {
    // Race 5, with its tag bit, and race 1001 are both kept out of this list, while the count
    // below still comes to 2.
    EXPECT_EQ(actors.CachedHeroRaceType(), (List<int32_t>{3}));
    EXPECT_EQ(actors.GetHeroActorCount(), 2);
    // Case is ignored and the override name counts too: race 3 matches by modelName, 1001 by
    // overrideModelName.
    EXPECT_EQ(actors.FindRaceDatasByModelName("MIRA").size(), 2u);
    EXPECT_EQ(actors.GetCostumeData(3, 1).model, "Mira");
    EXPECT_EQ(actors.GetCostumeData(3, 1).material, "Mira_red");
    EXPECT_EQ(actors.FindRaceData(3)->FindActorSkill(1)->skillType, 70);
    EXPECT_EQ(skills.GetDefaultSkillLevel(3, 70), 2);
    // A skill the race doesn't list has level 0, while an unknown race gives -1, so callers can
    // tell the two apart.
    EXPECT_EQ(skills.GetDefaultSkillLevel(3, 71), 0);
    EXPECT_EQ(skills.GetDefaultSkillLevel(4, 70), -1);
    EXPECT_EQ(skills.FindActorSkillLevelUpCostDatas(1, 1)[0]->reqActorCardNum, 3);
    // There are two cost rows. A request that reaches past them gives null, not a shorter list.
    EXPECT_TRUE(skills.FindActorSkillLevelUpCostDatas(1, 2).IsNull());
    EXPECT_TRUE(skills.FindActorSkillLevelUpCostDatas(2, 0).IsNull());
    // Category 1 comes first in the table but names skill 1, which has no row, and the first
    // activated category is 2. The search by skill below still finds category 1.
    EXPECT_EQ(skills.MakeActivatedAwkSkillCategoryDatas()[0]->type, 2);
    EXPECT_EQ(skills.FindAwkCategoryDataBySkillType(71)->type, 1);
}

TEST_F(HeroRules, Growth) {
    // Awakening levels outside the table are held to its ends, 40 and 50.
    EXPECT_EQ(actors.GetMaxLevel(-1), 40);
    EXPECT_EQ(actors.GetMaxLevel(9), 50);
    EXPECT_EQ(actors.GetEnchantData(0), nullptr);
    // Three levels take 10 and 15.
    struct {
        int32_t level, exp, times;
    } cases[] = {{1, 0, 3}, {1, 5, 2}, {2, 15, 0}};
    // 25 experience are needed in all and each time gives 10. From nothing that is 2.5 times,
    // rounded up to 3; with 5 already there, 20 are left and 2 suffice.
    for (const auto& c : cases) EXPECT_EQ(actors.CalcRemainedEnchantTimes(1, c.level, c.exp), c.times) << c.level;
    EXPECT_FLOAT_EQ(actors.GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType::Low), 0.3f);

    // 2 x (20 + 10 + 2) of grade, awakening and enchant, 2 x 2 x 4 of levels, 2 x 1 of the open attribute. Skill 71's slot is open too.
    const auto hero = FromJson<ActorSchema>(R"({"race":3,"grade":2,"level":5,"awkLevel":1,"encLevel":1})");
    // Grade 2 reads the second base value, 20. Awakening and enchant are shares of it, 0.5 and
    // 0.1, hence 10 and 2. Level 5 has grown four times, as level 1 adds nothing.
    EXPECT_FLOAT_EQ(actors.CalcTotalBornAbility(ActorAbilityType::Stm, *hero), 64 + 16 + 2 + 200);
    EXPECT_EQ(actors.CalcTotalBornAbility(ActorAbilityType::Str, *hero), 0);
}

TEST(TeamRules, EnergyFriendsAndCountries) {
    const auto team =
        FromJson<TeamBalanceData>(R"({"maxEnergyBase":10,"maxEnergyLimit":12,"maxEnergyIncPerLevel":1,"rechargeEnergyTime":100,
        "energyRechargeAmountByLevelUp":[{"x":5,"y":10},{"x":10,"y":0},{"x":20,"y":30}],
        "maxFriendIncLevelSpan":10,"maxFriendIncLevelAmt":5,"maxFriendBase":20,"maxFriendLimit":100,
        "countryDatas":[{"code":"SE","name":"sweden","continent":"Europe"},{"code":"FI","name":"Finland","continent":"Europe"},{"code":"NIL","name":"-"}]})");
    EXPECT_EQ(team->CalcMaxEnergy(1), 10);
    // Growth by level would go past 12, where the limit holds it.
    EXPECT_EQ(team->CalcMaxEnergy(9), 12);
    struct {
        int32_t from, to, amount;
    } levels[] = {{3, 5, 20}, {5, 6, 30}, {24, 25, 30}, {5, 5, 0}, {4, 11, 10 + 5 * 30 + 30}};
    // Levels after from up to and including to are paid, each by the first row whose x reaches it.
    // A row with 0 is passed over for the next, so level 6 gives 30, and levels beyond the last
    // row use that one.
    for (const auto& c : levels) EXPECT_EQ(team->CalcEnergyRechargeAmountByLevelUp(c.from, c.to), c.amount) << c.to;

    struct {
        int32_t energy;
        int64_t now;
        int32_t inc;
        bool incFirst;
        int32_t newEnergy;
        int64_t newTime;
    } cases[] = {
        {3, 1250, 0, false, 5, 1200},    // two and a half periods
        {10, 1250, -5, false, 5, 1250},  // spent from a full bar: the clock starts anew
        {3, 5000, 0, false, 10, 5000},   // full since; spending would start the clock there
        {3, 500, 0, false, 3, 1000},     // the clock was set back
        {9, 1100, 5, true, 14, 1000},    // more than full stays
    };
    for (const auto& c : cases) {
        // The bar holds 10 at this level, a point takes 100, and the clock last stood at 1000. In
        // the first case 250 have passed: two points are added and the clock moves to 1200, so the
        // remaining 50 aren't lost.
        const auto result = team->CalcEnergy(1, 1, c.energy, 1000, c.now, c.inc, c.incFirst);
        EXPECT_EQ(result.newEnergy, c.newEnergy) << c.now;
        EXPECT_EQ(result.newLastEnergyTime, c.newTime) << c.now;
    }
    EXPECT_EQ(team->CalcMaxFriendNum(10), 20);
    // Each full span of 10 levels above the first adds 5, so level 11 is the first to gain.
    EXPECT_EQ(team->CalcMaxFriendNum(11), 25);
    // The table lists SE before FI, so the answer is sorted and not in file order.
    EXPECT_EQ((*team->GetCountryDatasByContinent(ContinentType::Europe))[0]->code, "FI");
    // An unknown code falls back to the NIL row, which spares callers a null check.
    EXPECT_EQ(team->GetCountryDataByCode("XX")->code, "NIL");
    EXPECT_EQ(team->GetMaxGameResourcePointAmount(GameResourceType::Gold), INT32_MAX);
}

}  // namespace game
