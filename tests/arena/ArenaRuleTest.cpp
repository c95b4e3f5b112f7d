/*
 * Checks how ArenaBalanceData turns table rows into the rule of one arena game, how it picks bots,
 * and how suggested battle power is worked out. The rows are small JSON texts, and a game is named
 * by one number that GameType::Make builds from category, type and difficulty. GetRule takes that
 * number with a boss race and a seed, and gives a finished rule or null.
 */
#include "account/modes/ArenaRule.h"

#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/GameType.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int32_t Raid = GameType::Make(GameCategoryType::Raid, 7, 2);
// Of the raid's four spawn points, the one with spawnType 2 gets the boss, the two with 1001 get
// slaves or mid bosses, and the first stays empty. The world boss's difficulty 2 has no steps.
const char* const Rows =
    R"({"raidCards":[{"type":7,"maxEntryNum":3,"degrees":[{"degree":2,"bossLevel":30,"slaveLevel":20,"slaveSpawnCount":4,
    "bossSet":[{"raceType":901},{"raceType":902}],"slaveSet":[{"raceType":11},{"raceType":12}],"midBossSet":[{"raceType":21}],
    "spawnPhaseSet":[[0.7,0.3]],"levelSet":[{"name":"den","spawnPoints":[{"guid":1,"spawnType":1},{"guid":2,"spawnType":2},
        {"guid":3,"spawnType":1001},{"guid":4,"spawnType":1001}]}]}]}],
    "worldBossDatas":[{"season":1,"maxEntryNum":3,"maxSubActorNum":2,"difficulties":[{"type":1,"clearScorePerStep":[50,60],
        "steps":[{"enemyLevel":{"x":10,"y":10},"stepBuffOpDatas":[{"raceType":901,"buffOps":[5]}],
            "spawnPoints":[{"spawnType":2,"spawnUnits":[{"raceType":901,"buffOps":[4]}]}]}]},{"type":2}]}],
    "dominionDatas":[{"type":1,"maxEntryNum":10,"maxLevel":3,"levelUpExpTable":{"initialVal":100,"pts":[{"level":9,"weight":10}]}}]})";

}  // namespace

TEST(ArenaRule, EveryPartyWorksOutTheSameCompany) {
    const auto data = FromJson<ArenaBalanceData>(Rows);
    std::string seen;
    // Two calls with one seed must agree in every spawn point, while over all five seeds each of
    // the races 11, 12 and 21 must turn up.
    for (const int32_t seed : {1000, 1001, 7, 8, 9}) {
        const auto rule = data->GetRule(Raid, 902, seed), again = data->GetRule(Raid, 902, seed);
        ASSERT_EQ(rule->spawnPoints.size(), 4u);
        EXPECT_TRUE(rule->spawnPoints[0]->spawnUnits.empty());
        EXPECT_EQ(rule->GetBossRaceType(), 902);
        EXPECT_EQ(rule->GetBossSpawnPoint()->spawnUnits[0]->level->x, 30);
        EXPECT_EQ(rule->GetBossSpawnPoint()->spawnPhases.size(), 2u);
        for (size_t i = 0; i < 4; ++i) EXPECT_TRUE(Same(*rule->spawnPoints[i], *again->spawnPoints[i])) << seed;
        for (const size_t i : {2, 3}) {
            ASSERT_EQ(rule->spawnPoints[i]->spawnUnits.size(), 2u);  // one a phase
            for (const auto& unit : rule->spawnPoints[i]->spawnUnits) {
                // Races 11 and 12 are slaves and come four at a time, by slaveSpawnCount; the mid
                // boss 21 comes alone.
                EXPECT_EQ(unit->spawnCount, unit->raceType < 20 ? 4 : 1);
                seen += std::to_string(unit->raceType) + " ";
            }
        }
    }
    for (const char* race : {"11", "12", "21"}) EXPECT_NE(seen.find(race), std::string::npos) << seen;
    EXPECT_TRUE(data->raidCards[0]->degrees[0]->levelSet[0]->spawnPoints[1]->spawnUnits.empty());  // the rows stay as they are
}

TEST(ArenaRule, MissingRowsGiveNoRuleButACardThatHasGone) {
    const auto data = FromJson<ArenaBalanceData>(Rows);
    // Raid card 8 has no row and still gets a rule, whereas an unknown degree of card 7 gets none.
    // World boss difficulty 2 has a row, but without steps that isn't enough.
    const struct {
        GameCategoryType category;
        int32_t type, difficulty;
        bool hasRule;
    } cases[] = {{GameCategoryType::Raid, 8, 2, true},      {GameCategoryType::Raid, 7, 3, false},
                 {GameCategoryType::Dominion, 2, 0, false}, {GameCategoryType::WorldBoss, 1, 2, false},
                 {GameCategoryType::WorldBoss, 1, 1, true}, {GameCategoryType::Duel, 1, 0, false}};
    for (const auto& c : cases)
        EXPECT_EQ(data->GetRule(GameType::Make(c.category, c.type, c.difficulty), -1, -1) != nullptr, c.hasRule)
            << int(c.category) << " " << c.type;
    const auto dominion = data->GetRule(GameType::Make(GameCategoryType::Dominion, 1, 0), -1, -1);
    // maxLevel 3 leaves two steps up: 100 + 10 = 110, then 110 + 10 = 120. The weights would reach
    // to level 9 but are cut there.
    EXPECT_EQ(dominion->levelUpExpTable, (List<int32_t>{110, 120}));
    EXPECT_EQ(dominion->GetExp(2), 0);
}

TEST(ArenaRule, AWorldBossTakesItsStepsLevelAndBuffs) {
    const auto data = FromJson<ArenaBalanceData>(Rows);
    const int32_t game = GameType::Make(GameCategoryType::WorldBoss, 1, 1);
    const auto rule = data->GetRule(game, -1, -1);
    // The unit's own buff 4 comes first, and the step's buff 5 for race 901 is added after it.
    EXPECT_EQ(rule->GetBossSpawnPoint()->spawnUnits[0]->buffOps, (List<int32_t>{4, 5}));
    EXPECT_EQ(rule->clearScore, 50);
    // 3 entries with 1 + 2 actors each make the 9 heroes; 9 x 910 = 8190, rounded to 8200.
    EXPECT_EQ(data->CalcSuggestedBattlePower(game, -1, false), 8200);  // 9 heroes, 910 each
    // A third of the figure above: 8200 / 3 = 2733.3, cut to 2733 and not rounded to hundreds
    // again.
    EXPECT_EQ(data->CalcSuggestedBattlePower(game, -1, true), 2733);
    EXPECT_EQ(data->CalcSuggestedBattlePower(Raid, 1, false), 0);  // whose boss nobody has named
}

TEST(ArenaRule, BotsFillTheRolesThatASideLacks) {
    // Each race has the role of the same number, so the lists of races below can be read as roles.
    // Skills 70 and 71 serve the last check.
    const GameData registered{
        {"ActorBalanceData",
         R"({"raceDataMap":{"1":{"type":1,"roleType":1},"2":{"type":2,"roleType":2},"4":{"type":4,"roleType":4},"8":{"type":8,
            "roleType":8,"actorSkillList":[{"skillType":70},{"skillType":71}]}}})"},
        {"SkillBalanceData",
         R"({"skillDataMap":{"70":{"type":70,"skillId":1,"tag":1024,"autoUseConstraints":[{"cond":"Started","hitTarget":"Friend"}],
                "opGroups":[{"addBuffOp":[{"abilityType":"HpRate","fixAmount":5,"amountInc":1},{"abilityType":"Str","fixAmount":99}]}]},
            "71":{"type":71,"skillId":2,"tag":1024,"autoUseConstraints":[{"cond":"Started","hitTarget":"Enemy"}],
                "opGroups":[{"addBuffOp":[{"abilityType":"HpRate","fixAmount":50}]}]}}})"}};
    const auto data = FromJson<ArenaBalanceData>(R"({"dominionDatas":[{"type":1,"maxEntryNum":10,
        "rotationHeroes":[{"race":1},{"race":2},{"race":4},{"race":8,"level":7}]}]})");
    const int32_t game = GameType::Make(GameCategoryType::Dominion, 1, 0);
    const auto hero = [](int32_t race) {
        const auto actor = std::make_shared<ActorSchema>();
        actor->race = race;
        return List<Ptr<ActorSchema>>{actor};
    };
    // A side has five seats, half of maxEntryNum. Three heroes of role 1 leave two seats, which go
    // to 2 and 8. Beside 4 and 8 three seats are free, yet only 1 comes, since bots fill roles and
    // not seats. Four heroes leave one seat, and 2 comes before 8.
    const struct {
        List<List<Ptr<ActorSchema>>> entries;
        List<int32_t> bots;
    } cases[] = {{{hero(1), hero(1), hero(1)}, {2, 8}},
                 {{hero(4), hero(8)}, {1}},  // specialists support too
                 {{hero(1), hero(1), hero(1), hero(1), hero(1)}, Empty},
                 {{hero(1), hero(1), hero(1), hero(1)}, {2}}};
    for (const auto& c : cases) {
        List<int32_t> races = Empty;
        for (const auto& bot : data->GetListOfBotsToFill(game, c.entries)) races.push_back(bot->race);
        EXPECT_EQ(races, c.bots) << c.entries.size();
    }

    const auto actor = FromJson<ActorSchema>(R"({"race":8,"skills":[{"sid":1,"level":3},{"sid":2,"level":3}]})");
    // Skill 70 at level 3 gives 5 + 2 x 1 = 7. Its Str buff doesn't count, nor does skill 71,
    // whose hitTarget is Enemy.
    EXPECT_EQ(ArenaBalanceData::CalcFriendPassiveHpRateBuff(*actor), 7);
}

TEST(SuggestedBattlePower, RoundsToHundredsByStageAndEnemies) {
    using Calculator = SuggestedTeamBattlePowerCalculator;
    // Halves go to the even hundred: 250 is 2.5 and becomes 200, 350 is 3.5 and becomes 400. 49
    // would round to 0, so it is lifted to 100, the least value.
    const struct {
        float power;
        int32_t rounded;
    } rounds[] = {{49, 100}, {149.9f, 100}, {150, 200}, {250, 200}, {350, 400}, {1049, 1000}, {1050, 1000}, {1150, 1200}};
    for (const auto& c : rounds) EXPECT_EQ(Calculator::GetFlooredRecommendBP(c.power), c.rounded) << c.power;

    const GameData data{
        {"TeamBalanceData", R"({"defaultMaxActorNumInSquad":4})"},
        {"ActorBalanceData", R"({"raceDataMap":{"5":{"bornStrWeight":2,"bornStmWeight":2,"bornIntWeight":2,"bornResWeight":2}}})"}};
    const auto stage =
        FromJson<StageData>(R"({"stageId":105010,"enemies":[{"raceType":5,"level":{"x":12}},{"raceType":5,"level":{"x":10}}]})");
    // The product is 3822, rounded to 3800; the 4 is defaultMaxActorNumInSquad.
    EXPECT_EQ(Calculator::Calc(0, *stage), 3800);  // 4 x 910 x 1.05
    stage->enemies[0]->raceType = 10001;
    // The first enemy now has a race without a row above, and a figure still comes out.
    EXPECT_EQ(Calculator::CalcSpawnUnitBattlePower(*stage), 630);
    stage->enemies.clear();
    EXPECT_EQ(Calculator::Calc(0, *stage), 100);
    stage->suggestedBattlePower = 1234;
    // A value set in the stage itself goes before the calculation and isn't rounded; 1234 would
    // otherwise become 1200.
    EXPECT_EQ(Calculator::Calc(0, *stage), 1234);
    EXPECT_EQ(Calculator::CalcForRaid(1, 10, 5), 300);
    EXPECT_EQ(Calculator::CalcForRaid(3, 10, 5), 500);
    const struct {
        int32_t stageId;
        float weight;
    } weights[] = {{101020, 0.4f},   {101080, 1.05f},   {112010, 1.3f}, {71000000, 1.2f}, {72000000, 0.86f},
                   {10000001, 3.5f}, {20401020, 0.82f}, {20301009, 1},  {55, 1}};
    for (const auto& c : weights) EXPECT_EQ(Calculator::GetWeightByStageType(c.stageId, 0), c.weight) << c.stageId;
}

}  // namespace game
